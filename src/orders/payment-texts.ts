import { joined } from '../domain/joined';
import type { DepositRow, ItemPaymentMark } from '../domain/payments/past-payments';
import { PAYMENT_METHOD_LABELS } from '../domain/payments/payment-method-labels';
import type { CheckoutEmissionType, PaymentMode } from '../domain/payments/payment-vocabulary';
import type { PaymentHistoryEntry } from '../store/payments/payment-history';

export const PAYMENT_MODE_LABELS: Record<PaymentMode, string> = {
  full: 'Tutto',
  custom: 'Cifra',
  equal_split: 'Parti uguali',
  items: 'Singoli piatti',
};

export const partsWord = (parts: number): string => (parts === 1 ? 'parte' : 'parti');

/** Null for a line on which nothing is paid. */
export function paymentMarkLabel({ kind, paidQuantity, quantity }: ItemPaymentMark): string | null {
  if (kind === 'none') return null;
  if (kind === 'partial') return `${paidQuantity} di ${quantity} pagata`;
  return quantity === 1 ? 'Pagata' : `Pagate tutte e ${quantity}`;
}

/** What a payment by amount was taken for. */
export function depositDetail(deposit: Pick<DepositRow, 'mode' | 'method' | 'partsCovered' | 'splitParts'>): string {
  if (deposit.mode === 'equal_split') return equalPartsText(deposit);
  return deposit.method === 'giftCard' ? PAYMENT_METHOD_LABELS.giftCard : PAYMENT_MODE_LABELS.custom;
}

const equalPartsText = ({ partsCovered, splitParts }: { partsCovered?: number | null; splitParts?: number | null }) =>
  `${PAYMENT_MODE_LABELS.equal_split} · ${partsCovered ?? 0} ${partsWord(partsCovered ?? 0)} su ${splitParts ?? 0}`;

/** A payment of the order, as the dialog about its payments lists it. */
export interface PaymentWindowEntry extends Pick<PaymentHistoryEntry, 'id' | 'at' | 'amountCents' | 'queued'> {
  /** What it paid. */
  what: string;
  methodLabel: string;
  documentLabel: string | null;
}

const DOCUMENT_LABELS: Record<CheckoutEmissionType, string> = { receipt: 'Scontrino', invoice: 'Fattura' };

export const paymentWindowEntries = (
  history: readonly PaymentHistoryEntry[],
  lineNames: ReadonlyMap<string, string>,
): PaymentWindowEntry[] =>
  history.map((payment, place) => ({
    id: payment.id,
    at: payment.at,
    what: WHAT_WAS_PAID[payment.mode](payment, lineNames, place === 0),
    methodLabel: PAYMENT_METHOD_LABELS[payment.method],
    documentLabel: payment.emissionType && DOCUMENT_LABELS[payment.emissionType],
    amountCents: payment.amountCents,
    queued: payment.queued,
  }));

const WHAT_WAS_PAID: Record<
  PaymentMode,
  (payment: PaymentHistoryEntry, lineNames: ReadonlyMap<string, string>, isFirst: boolean) => string
> = {
  full: (_payment, _lineNames, isFirst) => (isFirst ? PAYMENT_MODE_LABELS.full : 'Tutto il resto'),
  custom: () => PAYMENT_MODE_LABELS.custom,
  equal_split: equalPartsText,
  items: ({ items }, lineNames) => {
    const dishes = items.map(({ orderItemId, quantity }) => `${quantity}× ${lineNames.get(orderItemId) ?? '—'}`);
    return joined(' · ', PAYMENT_MODE_LABELS.items, dishes.join(', '));
  },
};
