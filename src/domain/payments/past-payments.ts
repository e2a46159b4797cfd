import { paymentReducesRemaining, type PaymentFacts } from './equal-split';
import type { PaymentMethod, PaymentMode } from './payment-vocabulary';

export interface PastPayment extends PaymentFacts {
  id: string;
  mode: PaymentMode;
  method: PaymentMethod;
}

/** Money that came in by amount and not for chosen dishes. */
export interface DepositRow {
  id: string;
  mode: PaymentMode;
  method: PaymentMethod;
  amountCents: number;
  partsCovered: number;
  splitParts: number;
}

export interface ItemPaymentMark {
  paidQuantity: number;
  quantity: number;
  complete: boolean;
  kind: 'none' | 'partial' | 'complete';
}

/** Whoever gets an invoice later owes nothing more for their part of the bill, though no money has come in for it yet. */
export const settlesItsPart = ({ status }: Pick<PaymentFacts, 'status'>) =>
  status === 'completed' || status === 'deferred';

export const isInvoicedLater = (payment: Pick<PaymentFacts, 'method' | 'status'>) =>
  settlesItsPart(payment) && !paymentReducesRemaining(payment);

export const isUndone = ({ status }: Pick<PaymentFacts, 'status'>) => status === 'canceled' || status === 'failed';

const isByAmount = ({ mode }: { mode: PaymentMode }) => mode === 'custom' || mode === 'equal_split';

export const paidByAmount = (payments: readonly PastPayment[]) =>
  payments.some((payment) => isByAmount(payment) && settlesItsPart(payment));

export const depositRows = (payments: readonly PastPayment[]): DepositRow[] =>
  payments.filter(isByAmount).map(({ id, mode, method, amountCents, partsCovered, splitParts }) => ({
    id,
    mode,
    method,
    amountCents,
    partsCovered: partsCovered ?? 0,
    splitParts: splitParts ?? 0,
  }));

export function itemPaymentMark(paid: number, quantity: number): ItemPaymentMark {
  const paidQuantity = Math.min(Math.max(paid, 0), quantity);
  if (paidQuantity <= 0) return { paidQuantity: 0, quantity, complete: false, kind: 'none' };
  const complete = paidQuantity === quantity;
  return { paidQuantity, quantity, complete, kind: complete ? 'complete' : 'partial' };
}

/** From 0 to 1, for the progress bar of the bill. */
export const paidFraction = (totalCents: number, remainingCents: number) =>
  totalCents <= 0 ? 0 : Math.min(Math.max((totalCents - remainingCents) / totalCents, 0), 1);
