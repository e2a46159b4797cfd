import type { PaymentMethod, ReceiptKind } from '../schema-enums';
import { graphql } from '../graphql-executor';
import { commandsAnswering } from './command';

const receiptCommand = commandsAnswering<{ id: string; status: string }>('id status');
const fiscalDayCommand = commandsAnswering<{ id: string }>('id');

export const RecordPrintedReceiptDocument = receiptCommand('recordPrintedReceipt');
export const RecordReceiptSentToPrinterDocument = receiptCommand('recordReceiptSentToPrinter');
export const RecordReceiptPrintFailureDocument = receiptCommand('recordReceiptPrintFailure');
export const AttachReceiptDigitalCopyDocument = receiptCommand('attachReceiptDigitalCopy');
export const RecordReceiptDigitalCopyFailureDocument = receiptCommand('recordReceiptDigitalCopyFailure');
export const RequestUrgentReceiptDocument = receiptCommand('requestUrgentReceipt');
export const RecordFiscalDayCloseDocument = fiscalDayCommand('recordFiscalDayClose');
export const RecordFiscalZReportDocument = fiscalDayCommand('recordFiscalZReport');

/** One fiscal document as the cloud knows it. */
export interface ServerReceipt {
  paymentId: string;
  kind: ReceiptKind;
  status: 'issued' | 'discarded' | 'pending';
  /** "uncertain" when a printer may have issued it. */
  printerFailure: string | null;
  fiscalNumber: string | null;
  zRepNumber: string | null;
  fiscalDate: string | null;
  printerSerial: string | null;
}

const RECEIPT_STATE = 'paymentId kind status printerFailure fiscalNumber zRepNumber fiscalDate printerSerial';

export const PosReceiptsByPaymentsDocument = graphql<
  { receiptsByPayments: ServerReceipt[] },
  { locationId: string; paymentIds: readonly string[] }
>(`
  query PosReceiptsByPayments($locationId: ID!, $paymentIds: [ID!]!) {
    receiptsByPayments(locationId: $locationId, paymentIds: $paymentIds) { ${RECEIPT_STATE} }
  }
`);

export interface ReceiptRef {
  locationId: string;
  paymentId: string;
  kind: ReceiptKind;
}

export const PosReprintReceiptDocument = graphql<
  { reprintReceipt: ServerReceipt },
  { input: ReceiptRef & { terminalId: string } }
>(`
  mutation PosReprintReceipt($input: ReceiptRefInput!) {
    reprintReceipt(input: $input) { ${RECEIPT_STATE} }
  }
`);

export const PosDiscardReceiptDocument = graphql<
  { discardReceipt: Pick<ServerReceipt, 'paymentId' | 'kind' | 'status'> },
  { input: ReceiptRef & { reason?: string } }
>(`
  mutation PosDiscardReceipt($input: DiscardReceiptInput!) {
    discardReceipt(input: $input) {
      paymentId
      kind
      status
    }
  }
`);

export interface RerouteReceipts {
  locationId: string;
  terminalId: string;
  paymentIds: readonly string[];
}

export const PosRerouteReceiptsToHubDocument = graphql<{ rerouteReceiptsToHub: string[] }, { input: RerouteReceipts }>(`
  mutation PosRerouteReceiptsToHub($input: RerouteReceiptsToHubInput!) {
    rerouteReceiptsToHub(input: $input)
  }
`);

export interface FiscalPrinterHealthInput {
  locationId: string;
  printerId: string;
  reachable?: boolean;
  health?: 'ready' | 'no_paper' | 'needs_z_closure' | 'out_of_service';
  paperLow?: boolean;
  ereceiptRefusal?: string | null;
}

export const ReportFiscalPrinterHealthDocument = graphql<
  { reportFiscalPrinterHealth: boolean },
  { input: FiscalPrinterHealthInput }
>(`
  mutation ReportFiscalPrinterHealth($input: ReportFiscalPrinterHealthInput!) {
    reportFiscalPrinterHealth(input: $input)
  }
`);

export const PosLocationAutoZClosureDocument = graphql<
  { locationHub: { id: string; autoZClosureEnabled: boolean | null; autoZClosureTime: string | null } | null },
  { locationId: string }
>(`
  query PosLocationAutoZClosure($locationId: ID!) {
    locationHub(locationId: $locationId) {
      id
      autoZClosureEnabled
      autoZClosureTime
    }
  }
`);

interface RtDocumentNumber {
  zNumber: number;
  number: number;
}

export interface ServerRtDocument extends RtDocumentNumber {
  kind: ReceiptKind;
  voidOf: RtDocumentNumber | null;
  items: { description: string; quantity: number; amountCents: number }[];
  totalCents: number;
  /** As the printer wrote it. */
  method: string | null;
  issuedAt: string | null;
}

export const PosRtDocumentContentDocument = graphql<
  { rtDocumentContent: ServerRtDocument | null },
  { locationId: string; url: string }
>(`
  query PosRtDocumentContent($locationId: ID!, $url: String!) {
    rtDocumentContent(locationId: $locationId, url: $url) {
      zNumber
      number
      kind
      voidOf {
        zNumber
        number
      }
      items {
        description
        quantity
        amountCents
      }
      totalCents
      method
      issuedAt
    }
  }
`);

export interface RtReconciliationInputRow {
  /** Null on the row that sums up the location. */
  printerId: string | null;
  rtCheckedAt: string;
  zNumber: number | null;
  rtCount: number;
  rtTotalCents: number;
  rtVoidCents: number;
  rtRefundCents: number;
  expectedCount: number;
  expectedTotalCents: number;
  expectedVoidCents: number;
  gaps: number[];
  openNeedsCheck: number;
  resolvedEmitted: number;
  resolvedRequeued: number;
  resolvedGuess: number;
  heldCount: number;
  outcome: 'balanced' | 'blocked' | 'forced_z' | 'over' | 'unbalanced' | 'unreadable' | 'z_done' | 'z_failed';
  /** JSON. */
  detail: string | null;
}

export const ReportRtReconciliationDocument = graphql<
  { reportRtReconciliation: boolean },
  { input: { locationId: string; rows: RtReconciliationInputRow[] } }
>(`
  mutation ReportRtReconciliation($input: ReportRtReconciliationInput!) {
    reportRtReconciliation(input: $input)
  }
`);

export interface FiscalProviderAnswer {
  locationFiscalProvider: {
    locationId: string;
    /** Who issues the location's receipts: a printer of its own, or the electronic receipt service. */
    receiptProvider: 'physical_printer' | 'acube_smart_receipt' | null;
  };
}

export const PosLocationFiscalProviderDocument = graphql<FiscalProviderAnswer, { locationId: string }>(`
  query PosLocationFiscalProvider($locationId: ID!) {
    locationFiscalProvider(locationId: $locationId) {
      locationId
      receiptProvider
    }
  }
`);

/** The head of every fiscal document. */
export interface ServerEmitterHeader {
  businessName: string;
  vatNumber: string;
  legalStreet: string;
  legalHouseNumber: string | null;
  legalPostalCode: string;
  legalCity: string;
  legalProvince: string | null;
}

export const PosEmitterHeaderDocument = graphql<{ emitterHeader: ServerEmitterHeader | null }, { locationId: string }>(`
  query PosEmitterHeader($locationId: ID!) {
    emitterHeader(locationId: $locationId) {
      businessName
      vatNumber
      legalStreet
      legalHouseNumber
      legalPostalCode
      legalCity
      legalProvince
    }
  }
`);

export interface FiscalDaySummaryAnswer {
  fiscalDaySummary: {
    periodStartAt: string;
    periodStart: 'LAST_CLOSE' | 'MIDNIGHT';
    collectedCents: number;
    receiptsCount: number;
    lastClose: { id: string; closedAt: string; zNumber: string | null } | null;
  };
}

// The day is asked for in three parts, so that one the server can't work out doesn't hide the others.
export const FiscalDaySummaryDocument = graphql<FiscalDaySummaryAnswer, { locationId: string }>(`
  query FiscalDaySummary($locationId: ID!) {
    fiscalDaySummary(locationId: $locationId) {
      periodStartAt
      periodStart
      collectedCents
      receiptsCount
      lastClose {
        id
        closedAt
        zNumber
      }
    }
  }
`);

export const PosFiscalDayByMethodDocument = graphql<
  { fiscalDaySummary: { collectedByMethod: { method: PaymentMethod; collectedCents: number; count: number }[] } },
  { locationId: string }
>(`
  query PosFiscalDayByMethod($locationId: ID!) {
    fiscalDaySummary(locationId: $locationId) {
      collectedByMethod {
        method
        collectedCents
        count
      }
    }
  }
`);

export const PosFiscalDayDocumentsDocument = graphql<
  { fiscalDaySummary: { receiptsAmountCents: number; invoicesCount: number; invoicesAmountCents: number } },
  { locationId: string }
>(`
  query PosFiscalDayDocuments($locationId: ID!) {
    fiscalDaySummary(locationId: $locationId) {
      receiptsAmountCents
      invoicesCount
      invoicesAmountCents
    }
  }
`);
