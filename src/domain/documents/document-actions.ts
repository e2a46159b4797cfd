export interface DocumentActions {
  /** The receipts of the document's order, with what voids them. */
  receipts: boolean;
  reopen: 'disabled' | 'enabled' | 'hidden';
  reopenReason?: string;
}

interface DocumentFacts {
  kind: 'invoice' | 'receipt';
  orderId: string | null;
  hasTill: boolean;
  canWrite: boolean;
  /** This till holds the order, and it is over. */
  orderIsLocal: boolean;
}

const ELSEWHERE = 'L’ordine non è su questa cassa: si riapre dalla cassa dove è stato battuto.';

export function documentActions({ kind, orderId, hasTill, canWrite, orderIsLocal }: DocumentFacts): DocumentActions {
  if (!hasTill || orderId === null) return { receipts: false, reopen: 'hidden' };
  const receipts = kind === 'receipt';
  if (!canWrite) return { receipts, reopen: 'hidden' };
  return orderIsLocal ? { receipts, reopen: 'enabled' } : { receipts, reopen: 'disabled', reopenReason: ELSEWHERE };
}
