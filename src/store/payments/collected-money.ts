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
    const payments = readStandingPayments(db, orderId);
    const askedAt = readPaidCentsAskedAt(db, orderId);
    const copy = readServerCopy(db, orderId);
    if (copy === null) return countedFromOrder(db, orderId, payments, askedAt);

    const keys = serverPaymentKeys(copy.payments);
    const listedCents =
      sumOf(copy.payments.filter(paymentReducesRemaining)) +
      sumOf(payments.filter((payment) => !isKnownToServer(payment, keys)));
    // Somebody else may have been paid since the list was fetched.
    const orderIsNewer = askedAt !== null && askedAt > copy.fetchedAt;
    return orderIsNewer ? Math.max(listedCents, countedFromOrder(db, orderId, payments, askedAt)) : listedCents;
  });

/** Never below 0. */
export const remainingCentsOf = (db: LocalDb, orderId: string, totalCents: number) =>
  Math.max(0, totalCents - collectedCentsOf(db, orderId));

/** The payments taken here, without those that the cloud refused and a person gave up. */
export function readStandingPayments(db: LocalDb, orderId: string): readonly LocalPayment[] {
  const payments = readOrderPayments(db, orderId);
  if (payments.every(({ syncedAt }) => syncedAt !== null)) return payments;
  const discarded = readPaymentCommands(db, orderId).filter(({ state }) => state === 'discarded');
  const givenUp = new Set(discarded.map(({ input }) => input.idempotencyKey));
  return payments.filter(({ id }) => !givenUp.has(id));
}

/** The sum that the cloud gives with the order, and the payments that can't be in it yet. */
function countedFromOrder(
  db: LocalDb,
  orderId: string,
  payments: readonly LocalPayment[],
  askedAt: string | null,
): number {
  const paidCents = readOrder(db, orderId)?.paidCents ?? null;
  const isMissing = ({ syncedAt }: LocalPayment) =>
    syncedAt === null || (askedAt === null ? paidCents === null : syncedAt > askedAt);
  return (paidCents ?? 0) + sumOf(payments.filter(isMissing));
}

const sumOf = (payments: readonly { amountCents: number }[]) =>
  payments.reduce((sum, { amountCents }) => sum + amountCents, 0);
