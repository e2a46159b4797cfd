import type { LocalDb } from '../store/local-db';

/**
 * What the receipt came to that a command is about; the command stands as `found`, in the lane of its payment. The hub prints
 * receipts of other tills' payments.
 */
export const RECEIPT_CENTS = `COALESCE(
    (SELECT amount_cents FROM local_payment WHERE id = found.order_id),
    (SELECT MAX(amount_cents) FROM print_ledger WHERE kind IN ('receipt', 'void') AND subject_id = found.order_id)
  )`;

/** Null for a command about anything else. */
export const receiptCentsOf = (db: LocalDb, commandId: string): number | null =>
  db.all<{ cents: number | null }>(`SELECT ${RECEIPT_CENTS} AS cents FROM outbox_command AS found WHERE id = ?`, [
    commandId,
  ])[0]?.cents ?? null;
