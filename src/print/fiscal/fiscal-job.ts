import type { ReceiptJobDocument } from '../../domain/payments/receipt-job/payload';
import type { VoidRef } from '../../printers/fiscal/documents/void-ref';

interface AdmittedJob {
  /** Of the ledger. */
  id: string;
  /** The payment. */
  subjectId: string;
  /** Every printer that may print it, the preferred one first. */
  printerIds: readonly string[];
}

/** A fiscal document that may be printed here. */
export type FiscalJob = ReceiptJob | VoidJob;

export interface ReceiptJob extends AdmittedJob {
  kind: 'receipt';
  document: ReceiptJobDocument;
  /** When the guest asked to have it before the others. */
  urgentAt: string | null;
}

export interface VoidJob extends AdmittedJob {
  kind: 'void';
  /** The receipt that it cancels. */
  ref: VoidRef;
  urgentAt: null;
}
