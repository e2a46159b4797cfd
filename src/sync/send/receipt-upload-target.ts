import { parseJsonRecord } from '../../domain/json';

/** A fiscal document as the print ledger knows it. */
export interface ReceiptUploadTarget {
  kind: 'receipt' | 'void';
  subjectId: string;
}

const LEDGER_KINDS = new Map<unknown, ReceiptUploadTarget['kind']>([
  ['sale', 'receipt'],
  ['void', 'void'],
]);

/** The document that a command's variables speak of; null when they speak of none. */
export function receiptUploadTargetOf(variables: string): ReceiptUploadTarget | null {
  const { paymentId, kind } = parseJsonRecord(variables);
  const ledgerKind = LEDGER_KINDS.get(kind);
  return ledgerKind && typeof paymentId === 'string' && paymentId !== ''
    ? { kind: ledgerKind, subjectId: paymentId }
    : null;
}
