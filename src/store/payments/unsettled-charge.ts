import type { LocalDb } from '../local-db';

/** The charge of a card that may have paid for an order, though no payment says so. */
export interface UnsettledCharge {
  amountCents: number;
  startedAt: string;
  /** The terminal has yet to say how it ends. */
  isUnderWay: boolean;
}

/** Nobody knows yet how they ended, or has said what becomes of the money. */
export const unsettledCharges = (db: LocalDb, orderId: string): UnsettledCharge[] =>
  db
    .all<Omit<UnsettledCharge, 'isUnderWay'> & { state: string }>(
      `SELECT amount_cents AS amountCents, started_at AS startedAt, state FROM card_tx
        WHERE order_id = ? AND kind = 'payment'
          AND state NOT IN ('declined', 'aborted') AND record_dismissed_at IS NULL
          AND NOT EXISTS (SELECT 1 FROM local_payment
            WHERE id IN (card_tx.id, card_tx.payment_id) OR card_tx_id = card_tx.id)
        ORDER BY rowid`,
      [orderId],
    )
    .map(({ state, ...charge }) => ({ ...charge, isUnderWay: state !== 'approved' && state !== 'unknown' }));

export const hasUnsettledCharge = (db: LocalDb, orderId: string): boolean => unsettledCharges(db, orderId).length > 0;
