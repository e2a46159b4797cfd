import type { Selection } from '../../fields-of';
import type { PaymentMethod, ReceiptKind } from '../../schema-enums';
import { operation } from '../../operation';
import { commandsAnswering } from '../tills/command';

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

const RECEIPT_STATE: Selection<ServerReceipt> = {
  paymentId: true,
  kind: true,
  status: true,
  printerFailure: true,
  fiscalNumber: true,
  zRepNumber: true,
  fiscalDate: true,
  printerSerial: true,
};

export const PosReceiptsByPaymentsDocument = operation<
  { receiptsByPayments: ServerReceipt[] },
  { locationId: string; paymentIds: readonly string[] }
>('query PosReceiptsByPayments($locationId: ID!, $paymentIds: [ID!]!)', {
  receiptsByPayments: { $: 'locationId: $locationId, paymentIds: $paymentIds', ...RECEIPT_STATE },
});

export interface ReceiptRef {
  locationId: string;
  paymentId: string;
  kind: ReceiptKind;
}

export const PosReprintReceiptDocument = operation<
  { reprintReceipt: ServerReceipt },
  { input: ReceiptRef & { terminalId: string } }
>('mutation PosReprintReceipt($input: ReceiptRefInput!)', { reprintReceipt: { $: 'input: $input', ...RECEIPT_STATE } });

export const PosDiscardReceiptDocument = operation<
  { discardReceipt: Pick<ServerReceipt, 'paymentId' | 'kind' | 'status'> },
  { input: ReceiptRef & { reason?: string } }
>('mutation PosDiscardReceipt($input: DiscardReceiptInput!)', {
  discardReceipt: { $: 'input: $input', paymentId: true, kind: true, status: true },
});

export interface RerouteReceipts {
  locationId: string;
  terminalId: string;
  paymentIds: readonly string[];
}

export const PosRerouteReceiptsToHubDocument = operation<
  { rerouteReceiptsToHub: string[] },
  { input: RerouteReceipts }
>('mutation PosRerouteReceiptsToHub($input: RerouteReceiptsToHubInput!)', {
  rerouteReceiptsToHub: { $: 'input: $input' },
});

export interface FiscalPrinterHealthInput {
  locationId: string;
  printerId: string;
  reachable?: boolean;
  health?: 'ready' | 'no_paper' | 'needs_z_closure' | 'out_of_service';
  paperLow?: boolean;
  ereceiptRefusal?: string | null;
}

export const ReportFiscalPrinterHealthDocument = operation<
  { reportFiscalPrinterHealth: boolean },
  { input: FiscalPrinterHealthInput }
>('mutation ReportFiscalPrinterHealth($input: ReportFiscalPrinterHealthInput!)', {
  reportFiscalPrinterHealth: { $: 'input: $input' },
});

export const PosLocationAutoZClosureDocument = operation<
  { locationHub: { id: string; autoZClosureEnabled: boolean | null; autoZClosureTime: string | null } | null },
  { locationId: string }
>('query PosLocationAutoZClosure($locationId: ID!)', {
  locationHub: { $: 'locationId: $locationId', id: true, autoZClosureEnabled: true, autoZClosureTime: true },
});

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

export const PosRtDocumentContentDocument = operation<
  { rtDocumentContent: ServerRtDocument | null },
  { locationId: string; url: string }
>('query PosRtDocumentContent($locationId: ID!, $url: String!)', {
  rtDocumentContent: {
    $: 'locationId: $locationId, url: $url',
    zNumber: true,
    number: true,
    kind: true,
    voidOf: { zNumber: true, number: true },
    items: { description: true, quantity: true, amountCents: true },
    totalCents: true,
    method: true,
    issuedAt: true,
  },
});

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

export const ReportRtReconciliationDocument = operation<
  { reportRtReconciliation: boolean },
  { input: { locationId: string; rows: RtReconciliationInputRow[] } }
>('mutation ReportRtReconciliation($input: ReportRtReconciliationInput!)', {
  reportRtReconciliation: { $: 'input: $input' },
});

export interface FiscalProviderAnswer {
  locationFiscalProvider: {
    locationId: string;
    /** Who issues the location's receipts: a printer of its own, or the electronic receipt service. */
    receiptProvider: 'physical_printer' | 'acube_smart_receipt' | null;
  };
}

export const PosLocationFiscalProviderDocument = operation<FiscalProviderAnswer, { locationId: string }>(
  'query PosLocationFiscalProvider($locationId: ID!)',
  { locationFiscalProvider: { $: 'locationId: $locationId', locationId: true, receiptProvider: true } },
);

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

export const PosEmitterHeaderDocument = operation<
  { emitterHeader: ServerEmitterHeader | null },
  { locationId: string }
>('query PosEmitterHeader($locationId: ID!)', {
  emitterHeader: {
    $: 'locationId: $locationId',
    businessName: true,
    vatNumber: true,
    legalStreet: true,
    legalHouseNumber: true,
    legalPostalCode: true,
    legalCity: true,
    legalProvince: true,
  },
});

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
export const FiscalDaySummaryDocument = operation<FiscalDaySummaryAnswer, { locationId: string }>(
  'query FiscalDaySummary($locationId: ID!)',
  {
    fiscalDaySummary: {
      $: 'locationId: $locationId',
      periodStartAt: true,
      periodStart: true,
      collectedCents: true,
      receiptsCount: true,
      lastClose: { id: true, closedAt: true, zNumber: true },
    },
  },
);

export const PosFiscalDayByMethodDocument = operation<
  { fiscalDaySummary: { collectedByMethod: { method: PaymentMethod; collectedCents: number; count: number }[] } },
  { locationId: string }
>('query PosFiscalDayByMethod($locationId: ID!)', {
  fiscalDaySummary: {
    $: 'locationId: $locationId',
    collectedByMethod: { method: true, collectedCents: true, count: true },
  },
});

export const PosFiscalDayDocumentsDocument = operation<
  { fiscalDaySummary: { receiptsAmountCents: number; invoicesCount: number; invoicesAmountCents: number } },
  { locationId: string }
>('query PosFiscalDayDocuments($locationId: ID!)', {
  fiscalDaySummary: {
    $: 'locationId: $locationId',
    receiptsAmountCents: true,
    invoicesCount: true,
    invoicesAmountCents: true,
  },
});
