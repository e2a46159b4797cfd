import type { ServerPayment } from '../../api/operations/payments/payments';
import { paidPiecesOf, soldDishes } from '../../domain/order-lines/sold-dish';
import type { ItemPick } from '../../domain/payments/checkout/item-picks';
import { settlesItsPart, type PastPayment } from '../../domain/payments/past-payments';
import { PAYMENT_METHOD_RULES } from '../../domain/payments/payment-methods';
import type { CheckoutEmissionType } from '../../domain/payments/payment-vocabulary';
import { compareText } from '../../domain/text-order';
import type { LocalDb } from '../local-db';
import { readItems } from '../orders/work-order-item';
import { cachedRead } from '../read-cache';
import { moneyOf } from './collected-money';
import { readOrderPayments, type LocalPayment } from './local-payment';
import { readPaymentCommands, type PaymentCommand } from './payment-commands';
import {
  isKnownToServer,
  readServerOrderPayments,
  serverPaymentKeys,
  type ServerOrderPayment,
} from './server-payments';

/** A payment of an order, whoever took it. */
export interface PaymentHistoryEntry extends PastPayment {
  /** "local" while only this till knows it. */
  source: 'server' | 'local';
  status: ServerPayment['status'];
  /** The dishes it paid; none when it was paid by amount. */
  items: readonly ItemPick[];
  at: string;
  emissionType: CheckoutEmissionType | null;
  /** On its way to the cloud. */
  queued: boolean;
}

/** What the cloud lists, by time, and then what this till has taken and the cloud doesn't list yet. */
export function orderPaymentHistory(db: LocalDb, orderId: string): PaymentHistoryEntry[] {
  const listed = readServerOrderPayments(db, orderId) ?? [];
  const keys = serverPaymentKeys(listed);
  const localPayments = new Map(readOrderPayments(db, orderId).map((payment) => [payment.id, payment]));

  const history = [...listed].sort((one, other) => compareText(one.createdAt, other.createdAt)).map(serverEntry);
  for (const command of readPaymentCommands(db, orderId)) {
    const payment = localPayments.get(command.input.idempotencyKey);
    const ids = [command.input.id, command.input.idempotencyKey, payment?.serverPaymentId];
    const isListed = ids.some((id) => id != null && keys.has(id));
    if (command.state !== 'discarded' && !isListed) history.push(localEntry(command, payment));
  }
  // The cloud takes money off a gift card by itself, and no command tells of it.
  const giftCards = [...localPayments.values()].filter((payment) => payment.method === 'giftCard');
  return [...history, ...giftCards.filter((payment) => !isKnownToServer(payment, keys)).map(giftCardEntry)];
}

/** What is due by the cloud's figures, which leave out whose invoice follows. Not above 0 when that is nothing. */
export function unpaidCentsOf(db: LocalDb, order: { id: string; totalCents: number; paidCents: number }): number {
  const { collectedCents, settledCents } = moneyOf(db, order.id);
  return order.totalCents - Math.max(order.paidCents, collectedCents) - (settledCents - collectedCents);
}

/** How many units of each order line are paid for; of a dish, how many pieces. */
export const paidItemQuantitiesOf = (db: LocalDb, orderId: string): ReadonlyMap<string, number> =>
  cachedRead(db, `paid-items:${orderId}`, () => {
    const paid = new Map<string, number>();
    for (const payment of orderPaymentHistory(db, orderId)) {
      if (!settlesItsPart(payment)) continue;
      for (const { orderItemId, quantity } of payment.items) {
        paid.set(orderItemId, (paid.get(orderItemId) ?? 0) + quantity);
      }
    }
    if (paid.size === 0) return paid;
    for (const sold of soldDishes(readItems(db, orderId))) {
      const pieces = paidPiecesOf(sold, paid);
      if (pieces > 0) paid.set(sold.id, pieces);
    }
    return paid;
  });

const serverEntry = (payment: ServerOrderPayment): PaymentHistoryEntry => ({
  id: payment.id,
  source: 'server',
  mode: payment.mode,
  status: payment.status,
  method: payment.method,
  amountCents: payment.amountCents,
  splitParts: payment.splitParts,
  partsCovered: payment.partsCovered,
  items: payment.items,
  at: payment.createdAt,
  emissionType: payment.emissionType === 'none' ? null : payment.emissionType,
  queued: false,
});

function localEntry({ input, occurredAt, state }: PaymentCommand, payment?: LocalPayment): PaymentHistoryEntry {
  return {
    id: input.id ?? input.idempotencyKey,
    source: 'local',
    mode: input.mode,
    status: PAYMENT_METHOD_RULES[input.method]?.isDeferred ? 'deferred' : 'completed',
    method: input.method,
    amountCents: input.chargedAmountCents ?? input.amountCents ?? payment?.amountCents ?? 0,
    splitParts: input.splitParts ?? null,
    partsCovered: input.partsCovered ?? null,
    items: input.mode === 'items' ? (input.items ?? []).filter(({ quantity }) => isCount(quantity)) : [],
    at: occurredAt,
    emissionType: input.emissionType === 'invoice' ? 'invoice' : 'receipt',
    queued: state !== 'done',
  };
}

const giftCardEntry = ({ id, method, amountCents, createdAt }: LocalPayment): PaymentHistoryEntry => ({
  id,
  source: 'local',
  mode: 'custom',
  status: 'completed',
  method,
  amountCents,
  splitParts: null,
  partsCovered: null,
  items: [],
  at: createdAt,
  emissionType: 'receipt',
  queued: false,
});

const isCount = (quantity: number) => Number.isSafeInteger(quantity) && quantity > 0;
