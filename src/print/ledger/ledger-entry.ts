import { rowCodec, safeInteger, safeIntegerOrNull, text, textOrNull } from '../../store/row-codec';

export const UPLOADABLE_KINDS = ['receipt', 'void'] as const;
const SHEET_KINDS = ['order_ticket', 'course', 'courtesy_copy'] as const;

/** Documents for a fiscal printer: the cloud has to hear their numbers. */
export type FiscalKind = (typeof UPLOADABLE_KINDS)[number];
export type SheetJobKind = (typeof SHEET_KINDS)[number];
export type PrintJobKind = FiscalKind | SheetJobKind;

export const isUploadableKind = (kind: string): kind is FiscalKind =>
  (UPLOADABLE_KINDS as readonly string[]).includes(kind);

export const isSheetKind = (kind: string): kind is SheetJobKind => (SHEET_KINDS as readonly string[]).includes(kind);

export type PrintLedgerStatus =
  | 'queued'
  /** In a printer's hands: nobody knows yet how it ends. */
  | 'printing'
  /** On paper, or closed by the cloud. */
  | 'completed'
  /** Not on paper, and waits for somebody to decide. */
  | 'failed'
  /** Somebody has to look at the paper. */
  | 'needs_check'
  /** The location's hub prints it instead. */
  | 'rerouted'
  /** On paper, and taken off the list: only its id is left, so that the cloud can't have the kitchen cook it again. */
  | 'cleared';

/** One print job as the till remembers it. */
export interface PrintLedgerEntry {
  /** A receipt's payment id, a void's with "_void" behind it, a sheet's own key. */
  id: string;
  kind: PrintJobKind;
  /** The payment of a fiscal document; the id again for a sheet. */
  subjectId: string;
  /** The printer that had it last. */
  printerId: string | null;
  status: PrintLedgerStatus;
  amountCents: number | null;
  /** What to print, as JSON. The cloud's copy replaces that of a fiscal document once it is there. */
  payload: string;
  fiscalNumber: string | null;
  zRepNumber: string | null;
  fiscalDate: string | null;
  printerSerial: string | null;
  /** A reason code or a sentence for the operator. */
  error: string | null;
  attempts: number;
  /** When somebody asked for it; its age counts from here. */
  jobAt: string;
  createdAt: string;
  updatedAt: string;
  completedAt: string | null;
  uploadedAt: string | null;
  uploadError: string | null;
  /** Let into the fiscal queue once, it is never too old for it again. */
  admittedAt: string | null;
  urgentAt: string | null;
  sentAt: string | null;
  /** The receipt that a void cancels. */
  voidOfZ: number | null;
  voidOfNumber: number | null;
}

const CELLS = {
  id: text,
  kind: text<PrintJobKind>,
  subjectId: text,
  printerId: textOrNull,
  status: text<PrintLedgerStatus>,
  amountCents: safeIntegerOrNull,
  payload: text,
  fiscalNumber: textOrNull,
  zRepNumber: textOrNull,
  fiscalDate: textOrNull,
  printerSerial: textOrNull,
  error: textOrNull,
  attempts: safeInteger,
  jobAt: text,
  createdAt: text,
  updatedAt: text,
  completedAt: textOrNull,
  uploadedAt: textOrNull,
  uploadError: textOrNull,
  admittedAt: textOrNull,
  urgentAt: textOrNull,
  sentAt: textOrNull,
  voidOfZ: safeIntegerOrNull,
  voidOfNumber: safeIntegerOrNull,
};

export const LEDGER_ENTRIES = rowCodec<PrintLedgerEntry>('print_ledger', CELLS);

export interface ServerClosing {
  completedBy: string | null;
  serverCloseReason: string | null;
}

export const ENTRIES_WITH_CLOSING = rowCodec<PrintLedgerEntry & ServerClosing>('print_ledger', {
  ...CELLS,
  completedBy: textOrNull,
  serverCloseReason: textOrNull,
});

export const ENTRIES_WITH_COPY = rowCodec<PrintLedgerEntry & { digitalCopyPendingSince: string | null }>(
  'print_ledger',
  {
    ...CELLS,
    digitalCopyPendingSince: textOrNull,
  },
);
