import type { LocalDb } from '../../store/local-db';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { readOrderPayments } from '../../store/payments/local-payment';
import { tillNow } from '../../store/till-time';
import type { OrderSnapshot } from './order-snapshot';

/** A mother till hears of a handheld's payment at its next pull, two minutes later at the most. */
const HEARSAY_LAG_MS = 150_000;

/**
 * For an order that the cloud wasn't asked for: it may have been described before a payment that the cloud has just
 * confirmed to this till, and nobody pays twice because of that.
 */
export function withPaymentsTakenHere(db: LocalDb, snapshot: OrderSnapshot): OrderSnapshot {
  const since = new Date(tillNow(db) - HEARSAY_LAG_MS).toISOString();
  const isJustPaid = readOrderPayments(db, snapshot.id).some(({ syncedAt }) => syncedAt !== null && syncedAt > since);
  if (!isJustPaid) return snapshot;
  return { ...snapshot, paidCents: Math.max(snapshot.paidCents, collectedCentsOf(db, snapshot.id)) };
}
