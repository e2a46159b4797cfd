import type { LocalDb } from '../local-db';

/**
 * Whether a card may have paid for the order and no payment says so: nobody knows yet how its charge ended, or has said what
 * becomes of the money.
 */
export const hasUnsettledCharge = (db: LocalDb, orderId: string): boolean =>
  db.all(
    `SELECT 1 FROM card_tx WHERE order_id = ? AND kind = 'payment'
        AND state NOT IN ('declined', 'aborted') AND record_dismissed_at IS NULL
        AND NOT EXISTS (SELECT 1 FROM local_payment
          WHERE id IN (card_tx.id, card_tx.payment_id) OR card_tx_id = card_tx.id)
      LIMIT 1`,
    [orderId],
  ).length > 0;
