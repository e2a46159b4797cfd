import { type AnswerOf, fieldsOf, flagOrNull, listOf, number, orNull, text, textOrNull, value } from '../../fields-of';
import type { PaymentMethod, ReceiptKind } from '../../schema-enums';
import { operation } from '../../operation';
import { commandsAnswering } from '../tills/command';

const receiptCommand = commandsAnswering(fieldsOf({ id: text, status: text }));
const fiscalDayCommand = commandsAnswering(fieldsOf({ id: text }));

export const RecordPrintedReceiptDocument = receiptCommand('recordPrintedReceipt');
export const RecordReceiptSentToPrinterDocument = receiptCommand('recordReceiptSentToPrinter');
export const RecordReceiptPrintFailureDocument = receiptCommand('recordReceiptPrintFailure');
export const AttachReceiptDigitalCopyDocument = receiptCommand('attachReceiptDigitalCopy');
export const RecordReceiptDigitalCopyFailureDocument = receiptCommand('recordReceiptDigitalCopyFailure');
export const RequestUrgentReceiptDocument = receiptCommand('requestUrgentReceipt');
export const RecordFiscalDayCloseDocument = fiscalDayCommand('recordFiscalDayClose');
export const RecordFiscalZReportDocument = fiscalDayCommand('recordFiscalZReport');

/** One fiscal document as the cloud knows it. */
const RECEIPT_STATE = {
  paymentId: text,
  kind: value<ReceiptKind>(),
  status: value<'issued' | 'discarded' | 'pending'>(),
  /** "uncertain" when a printer may have issued it. */
  printerFailure: textOrNull,
  fiscalNumber: textOrNull,
  zRepNumber: textOrNull,
  fiscalDate: textOrNull,
  printerSerial: textOrNull,
};
export interface ServerReceipt extends AnswerOf<typeof RECEIPT_STATE> {}

export const PosReceiptsByPaymentsDocument = operation<{ locationId: string; paymentIds: readonly string[] }>(
  'query PosReceiptsByPayments($locationId: ID!, $paymentIds: [ID!]!)',
)({ receiptsByPayments: listOf({ $: 'locationId: $locationId, paymentIds: $paymentIds', ...RECEIPT_STATE }) });

export interface ReceiptRef {
  locationId: string;
  paymentId: string;
  kind: ReceiptKind;
}

export const PosReprintReceiptDocument = operation<{ input: ReceiptRef & { terminalId: string } }>(
  'mutation PosReprintReceipt($input: ReceiptRefInput!)',
)({ reprintReceipt: { $: 'input: $input', ...RECEIPT_STATE } });

export const PosDiscardReceiptDocument = operation<{ input: ReceiptRef & { reason?: string } }>(
  'mutation PosDiscardReceipt($input: DiscardReceiptInput!)',
)({
  discardReceipt: {
    $: 'input: $input',
    paymentId: text,
    kind: RECEIPT_STATE.kind,
    status: RECEIPT_STATE.status,
  },
});

export interface RerouteReceipts {
  locationId: string;
  terminalId: string;
  paymentIds: readonly string[];
}

export const PosRerouteReceiptsToHubDocument = operation<{ input: RerouteReceipts }>(
  'mutation PosRerouteReceiptsToHub($input: RerouteReceiptsToHubInput!)',
)({ rerouteReceiptsToHub: value<string[]>({ $: 'input: $input' }) });

export interface FiscalPrinterHealthInput {
  locationId: string;
  printerId: string;
  reachable?: boolean;
  health?: 'ready' | 'no_paper' | 'needs_z_closure' | 'out_of_service';
  paperLow?: boolean;
  ereceiptRefusal?: string | null;
}

export const ReportFiscalPrinterHealthDocument = operation<{ input: FiscalPrinterHealthInput }>(
  'mutation ReportFiscalPrinterHealth($input: ReportFiscalPrinterHealthInput!)',
)({ reportFiscalPrinterHealth: value<boolean>({ $: 'input: $input' }) });

export const PosLocationAutoZClosureDocument = operation<{ locationId: string }>(
  'query PosLocationAutoZClosure($locationId: ID!)',
)({
  locationHub: orNull({
    $: 'locationId: $locationId',
    id: text,
    autoZClosureEnabled: flagOrNull,
    autoZClosureTime: textOrNull,
  }),
});

const RT_DOCUMENT = {
  zNumber: number,
  number: number,
  kind: value<ReceiptKind>(),
  voidOf: orNull({ zNumber: number, number: number }),
  items: listOf({ description: text, quantity: number, amountCents: number }),
  totalCents: number,
  /** As the printer wrote it. */
  method: textOrNull,
  issuedAt: textOrNull,
};
export interface ServerRtDocument extends AnswerOf<typeof RT_DOCUMENT> {}

export const PosRtDocumentContentDocument = operation<{ locationId: string; url: string }>(
  'query PosRtDocumentContent($locationId: ID!, $url: String!)',
)({ rtDocumentContent: orNull({ $: 'locationId: $locationId, url: $url', ...RT_DOCUMENT }) });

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

export const ReportRtReconciliationDocument = operation<{
  input: { locationId: string; rows: RtReconciliationInputRow[] };
}>('mutation ReportRtReconciliation($input: ReportRtReconciliationInput!)')({
  reportRtReconciliation: value<boolean>({ $: 'input: $input' }),
});

const FISCAL_PROVIDER = {
  locationFiscalProvider: {
    $: 'locationId: $locationId',
    locationId: text,
    /** Who issues the location's receipts: a printer of its own, or the electronic receipt service. */
    receiptProvider: value<'physical_printer' | 'acube_smart_receipt' | null>(),
  },
};
export interface FiscalProviderAnswer extends AnswerOf<typeof FISCAL_PROVIDER> {}

export const PosLocationFiscalProviderDocument = operation<{ locationId: string }>(
  'query PosLocationFiscalProvider($locationId: ID!)',
)(FISCAL_PROVIDER);

/** The head of every fiscal document. */
const EMITTER_HEADER = {
  businessName: text,
  vatNumber: text,
  legalStreet: text,
  legalHouseNumber: textOrNull,
  legalPostalCode: text,
  legalCity: text,
  legalProvince: textOrNull,
};
export interface ServerEmitterHeader extends AnswerOf<typeof EMITTER_HEADER> {}

export const PosEmitterHeaderDocument = operation<{ locationId: string }>('query PosEmitterHeader($locationId: ID!)')({
  emitterHeader: orNull({ $: 'locationId: $locationId', ...EMITTER_HEADER }),
});

const FISCAL_DAY_SUMMARY = {
  fiscalDaySummary: {
    $: 'locationId: $locationId',
    periodStartAt: text,
    periodStart: value<'LAST_CLOSE' | 'MIDNIGHT'>(),
    collectedCents: number,
    receiptsCount: number,
    lastClose: orNull({ id: text, closedAt: text, zNumber: textOrNull }),
  },
};
export interface FiscalDaySummaryAnswer extends AnswerOf<typeof FISCAL_DAY_SUMMARY> {}

// The day is asked for in three parts, so that one the server can't work out doesn't hide the others.
export const FiscalDaySummaryDocument = operation<{ locationId: string }>('query FiscalDaySummary($locationId: ID!)')(
  FISCAL_DAY_SUMMARY,
);

export const PosFiscalDayByMethodDocument = operation<{ locationId: string }>(
  'query PosFiscalDayByMethod($locationId: ID!)',
)({
  fiscalDaySummary: {
    $: 'locationId: $locationId',
    collectedByMethod: listOf({ method: value<PaymentMethod>(), collectedCents: number, count: number }),
  },
});

export const PosFiscalDayDocumentsDocument = operation<{ locationId: string }>(
  'query PosFiscalDayDocuments($locationId: ID!)',
)({
  fiscalDaySummary: {
    $: 'locationId: $locationId',
    receiptsAmountCents: number,
    invoicesCount: number,
    invoicesAmountCents: number,
  },
});
