import { paymentReducesRemaining } from '../../domain/payments/equal-split';
import type { LocalDb } from '../local-db';
import { readOrder, readPaidCentsAskedAt } from '../orders/work-order';
import { cachedRead } from '../read-cache';
import { readOrderPayments, type LocalPayment } from './local-payment';
import { readPaymentCommands } from './payment-commands';
import { isKnownToServer, readServerCopy, serverPaymentKeys } from './server-payments';

/** What has been collected on the order anywhere, as far as this till knows. */
export const collectedCentsOf = (db: LocalDb, orderId: string): number =>
  cachedRead(db, `collected:${orderId}`, () => {
    const told = readTold(db, orderId);
    if (told.listedCents === null) return countedFromOrder(told);
    const listedCents = told.listedCents + sumOf(told.unlisted);
    // Somebody else may have been paid since the list was fetched.
    return told.isOrderNewer ? Math.max(listedCents, countedFromOrder(told)) : listedCents;
  });

/** Never below 0. */
export const remainingCentsOf = (db: LocalDb, orderId: string, totalCents: number) =>
  Math.max(0, totalCents - collectedCentsOf(db, orderId));

/**
 * Whether somebody was paid elsewhere and this till doesn't know yet for which dishes: the cloud tells the sum along with
 * the order, and the payments only when asked for them.
 */
export const hasUnknownPayments = (db: LocalDb, orderId: string): boolean =>
  cachedRead(db, `unknown-payments:${orderId}`, () => {
    const told = readTold(db, orderId);
    if (told.askedAt === null || (told.listedCents !== null && !told.isOrderNewer)) return false;
    const known = told.unlisted.filter((payment) => !isMissing(told, payment) && payment.method !== 'fatturaASeguire');
    return told.paidCents !== null && told.paidCents !== (told.listedCents ?? 0) + sumOf(known);
  });

/** The payments taken here, without those that the cloud refused and a person gave up. */
export function readStandingPayments(db: LocalDb, orderId: string): readonly LocalPayment[] {
  const payments = readOrderPayments(db, orderId);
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
  /** What its list of payments adds up to; null without a list. */
  listedCents: number | null;
  isOrderNewer: boolean;
  /** The payments taken here that the list doesn't name. */
  unlisted: readonly LocalPayment[];
}

function readTold(db: LocalDb, orderId: string): Told {
  const askedAt = readPaidCentsAskedAt(db, orderId);
  const copy = readServerCopy(db, orderId);
  const keys = serverPaymentKeys(copy?.payments ?? []);
  return {
    paidCents: readOrder(db, orderId)?.paidCents ?? null,
    askedAt,
    listedCents: copy && sumOf(copy.payments.filter(paymentReducesRemaining)),
    isOrderNewer: copy !== null && askedAt !== null && askedAt > copy.fetchedAt,
    unlisted: readStandingPayments(db, orderId).filter((payment) => !isKnownToServer(payment, keys)),
  };
}

/** Whether the payment can't be in the sum that the cloud gives with the order. */
const isMissing = ({ askedAt, paidCents }: Told, { syncedAt }: LocalPayment) =>
  syncedAt === null || (askedAt === null ? paidCents === null : syncedAt > askedAt);

const countedFromOrder = (told: Told): number =>
  (told.paidCents ?? 0) + sumOf(told.unlisted.filter((payment) => isMissing(told, payment)));

const sumOf = (payments: readonly { amountCents: number }[]) =>
  payments.reduce((sum, { amountCents }) => sum + amountCents, 0);
