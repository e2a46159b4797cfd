import { paymentReducesRemaining } from '../../domain/payments/equal-split';
import { isInvoicedLater, isUndone } from '../../domain/payments/past-payments';
import { bringsMoneyLater } from '../../domain/payments/payment-methods';
import type { LocalDb } from '../local-db';
import { readOrder, readPaidCentsAskedAt, type WorkOrder } from '../orders/work-order';
import { cachedRead } from '../read-cache';
import { readOrderPayments, type LocalPayment } from './local-payment';
import { readPaymentCommands } from './payment-commands';
import { isKnownToServer, readServerCopy, readServerOrderPayments, serverPaymentKeys } from './server-payments';

interface Money {
  /** What has come in anywhere, as far as this till knows. */
  collectedCents: number;
  /** What nobody owes any more: that, and what is invoiced later. */
  settledCents: number;
}

export const moneyOf = (db: LocalDb, orderId: string): Money =>
  cachedRead(db, `money:${orderId}`, () => {
    const told = readTold(db, orderId);
    const collectedCents = collectedOf(told);
    return { collectedCents, settledCents: collectedCents + told.invoicedLaterCents };
  });

export const collectedCentsOf = (db: LocalDb, orderId: string): number => moneyOf(db, orderId).collectedCents;

export const settledCentsOf = (db: LocalDb, orderId: string): number => moneyOf(db, orderId).settledCents;

/** `settledCentsOf` for a list: of most of its orders nothing is known but what came with them. */
export function settledCentsOfAll(db: LocalDb, orders: readonly WorkOrder[]): Map<string, number> {
  const rows = db.all<{ id: string }>(
    `SELECT value AS id FROM json_each(?)
      WHERE EXISTS (SELECT 1 FROM local_payment WHERE order_id = value)
        OR EXISTS (SELECT 1 FROM server_order_payments WHERE order_id = value)`,
    [JSON.stringify(orders.map(({ id }) => id))],
  );
  const withPayments = new Set(rows.map(({ id }) => id));
  return new Map(
    orders.map(({ id, paidCents }) => [id, withPayments.has(id) ? settledCentsOf(db, id) : (paidCents ?? 0)]),
  );
}

/** Never below 0. */
export const remainingCentsOf = (db: LocalDb, orderId: string, totalCents: number) =>
  Math.max(0, totalCents - settledCentsOf(db, orderId));

/**
 * Whether somebody was paid elsewhere and this till doesn't know yet for which dishes: the cloud tells the sum along with
 * the order, and the payments only when asked for them.
 */
export const hasUnknownPayments = (db: LocalDb, orderId: string): boolean =>
  cachedRead(db, `unknown-payments:${orderId}`, () => {
    const told = readTold(db, orderId);
    if (told.askedAt === null || (told.listedCents !== null && !told.isOrderNewer)) return false;
    const known = told.unlisted.filter((payment) => !isMissing(told, payment));
    return told.paidCents !== null && told.paidCents !== (told.listedCents ?? 0) + sumOf(known);
  });

/**
 * Whether the cloud has confirmed a payment from here that its list doesn't name yet. Somebody may have undone it since,
 * and the sum that comes with the order can't tell: it may be older than the payment.
 */
export const hasUnlistedPayments = (db: LocalDb, orderId: string): boolean => {
  const keys = serverPaymentKeys(readServerOrderPayments(db, orderId) ?? []);
  return readOrderPayments(db, orderId).some((payment) => payment.syncedAt !== null && !isKnownToServer(payment, keys));
};

/** The payments taken here, without those that were undone, or that the cloud refused and a person gave up. */
export function readStandingPayments(db: LocalDb, orderId: string): readonly LocalPayment[] {
  const undone = serverPaymentKeys((readServerOrderPayments(db, orderId) ?? []).filter(isUndone));
  const payments = readOrderPayments(db, orderId).filter((payment) => !isKnownToServer(payment, undone));
  if (payments.every(({ syncedAt }) => syncedAt !== null)) return payments;
  const discarded = readPaymentCommands(db, orderId).filter(({ state }) => state === 'discarded');
  const givenUp = new Set(discarded.map(({ input }) => input.idempotencyKey));
  return payments.filter(({ id }) => !givenUp.has(id));
}

/** What the cloud has told of the money on an order, and what was taken here. */
interface Told {
  /** The sum that it gives with the order, and when it was asked for that. */
  paidCents: number | null;
  askedAt: string | null;
  /** The money in its list of payments; null without a list. */
  listedCents: number | null;
  isOrderNewer: boolean;
  /** The money taken here that the list doesn't name. */
  unlisted: readonly LocalPayment[];
  /** Listed or taken here; the sum that comes with the order never has it. */
  invoicedLaterCents: number;
}

function readTold(db: LocalDb, orderId: string): Told {
  const askedAt = readPaidCentsAskedAt(db, orderId);
  const copy = readServerCopy(db, orderId);
  const listed = copy?.payments ?? [];
  const keys = serverPaymentKeys(listed);
  const taken = readStandingPayments(db, orderId).filter((payment) => !isKnownToServer(payment, keys));
  return {
    paidCents: readOrder(db, orderId)?.paidCents ?? null,
    askedAt,
    listedCents: copy && sumOf(copy.payments.filter(paymentReducesRemaining)),
    isOrderNewer: copy !== null && askedAt !== null && askedAt > copy.fetchedAt,
    unlisted: taken.filter(({ method }) => !bringsMoneyLater(method)),
    invoicedLaterCents:
      sumOf(listed.filter(isInvoicedLater)) + sumOf(taken.filter(({ method }) => bringsMoneyLater(method))),
  };
}

/** Whether the payment can't be in the sum that the cloud gives with the order. */
const isMissing = ({ askedAt, paidCents }: Told, { syncedAt }: LocalPayment) =>
  syncedAt === null || (askedAt === null ? paidCents === null : syncedAt > askedAt);

function collectedOf(told: Told): number {
  if (told.listedCents === null) return countedFromOrder(told);
  const listedCents = told.listedCents + sumOf(told.unlisted);
  // Somebody else may have been paid since the list was fetched.
  return told.isOrderNewer ? Math.max(listedCents, countedFromOrder(told)) : listedCents;
}

const countedFromOrder = (told: Told): number =>
  (told.paidCents ?? 0) + sumOf(told.unlisted.filter((payment) => isMissing(told, payment)));

const sumOf = (payments: readonly { amountCents: number }[]) =>
  payments.reduce((sum, { amountCents }) => sum + amountCents, 0);
