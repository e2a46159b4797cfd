import { joined } from '../joined';

export type ReceiptVoidState =
  | { kind: 'can-void' | 'none' | 'requested' | 'voided' }
  /** Shown, but off: a tap tells the reason. */
  | { kind: 'blocked'; reason: string };

export interface VoidableReceipt {
  /** Who issued it; null without a receipt. */
  provider: string | null;
  voidedAt: string | null;
  /** The document that voids it waits for its printer. */
  voidRequested: boolean;
}

export const VOID_NEEDS_NETWORK = 'Serve la rete per annullare lo scontrino.';

export const isPrintedHere = ({ provider }: Pick<VoidableReceipt, 'provider'>) => provider === 'physical_printer';

export function receiptVoidState(
  receipt: VoidableReceipt,
  { permitted, online }: { permitted: boolean; online: boolean },
): ReceiptVoidState {
  if (!isPrintedHere(receipt)) return { kind: 'none' };
  if (receipt.voidedAt !== null) return { kind: 'voided' };
  if (receipt.voidRequested) return { kind: 'requested' };
  if (!permitted) return { kind: 'none' };
  return online ? { kind: 'can-void' } : { kind: 'blocked', reason: VOID_NEEDS_NETWORK };
}

/** Why the receipts of an order can't be voided yet. */
export const voidBlockedReason = (orderStatus: string | null): string | undefined =>
  orderStatus === 'open' ? 'L’ordine è ancora aperto: si storna dopo la chiusura.' : undefined;

/** "12-345": the closure and the number in it. */
export const receiptNumberLabel = (zRepNumber: string | null, fiscalNumber: string | null): string | null =>
  fiscalNumber ? joined('-', zRepNumber, fiscalNumber) : null;
