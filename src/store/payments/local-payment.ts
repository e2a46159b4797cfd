import { parseJson } from '../../domain/json';
import type { ReceiptWireLine } from '../../domain/payments/allocation/receipt-line';
import type { EmissionType, PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { LocalDb, SqlValue } from '../local-db';
import { cachedRead } from '../read-cache';
import { rowCodec, safeInteger } from '../row-codec';

/** A payment taken on this till. */
export interface LocalPayment {
  /** The key under which the cloud records the payment once; for a card payment the id of its charge. */
  id: string;
  orderId: string;
  locationId: string;
  amountCents: number;
  method: PaymentMethod;
  emissionType: EmissionType;
  customerId: string | null;
  cardTxId: string | null;
  /** The cloud's own id of the payment; null until it has answered. */
  serverPaymentId: string | null;
  /** Null while the cloud doesn't know the payment. The money is in the drawer all the same. */
  syncedAt: string | null;
  documentAt: string | null;
  /** Why the cloud refused the payment; with when, and which command. */
  refusedRule: string | null;
  refusedAt: string | null;
  refusedCommandId: string | null;
  /** What the payment paid for at each VAT rate; null when this till can't tell. */
  lines: readonly ReceiptWireLine[] | null;
  createdAt: string;
}

export type TakenPayment = Pick<
  LocalPayment,
  'id' | 'orderId' | 'locationId' | 'amountCents' | 'method' | 'emissionType' | 'customerId' | 'cardTxId' | 'lines'
> & { lotteryCode?: string | null };

const asStored = <Value>(cell: SqlValue) => cell as Value;

/** Lines that can't be read are lines that this till doesn't have: the next receipt is then left to the cloud. */
function storedLines(cell: SqlValue): readonly ReceiptWireLine[] | null {
  const lines = typeof cell === 'string' ? parseJson(cell) : null;
  return Array.isArray(lines) ? lines : null;
}

const PAYMENTS = rowCodec<LocalPayment>('local_payment', {
  id: asStored,
  orderId: asStored,
  locationId: asStored,
  amountCents: safeInteger,
  method: asStored,
  emissionType: asStored,
  customerId: asStored,
  cardTxId: asStored,
  serverPaymentId: asStored,
  syncedAt: asStored,
  documentAt: asStored,
  refusedRule: asStored,
  refusedAt: asStored,
  refusedCommandId: asStored,
  lines: storedLines,
  createdAt: asStored,
});

const selectPayments = (db: LocalDb, condition: string, params?: readonly SqlValue[]) =>
  db.all(`${PAYMENTS.select} ${condition}`, params).map(PAYMENTS.decode);

export const readLocalPayment = (db: LocalDb, id: string): LocalPayment | null =>
  selectPayments(db, 'WHERE id = ?', [id])[0] ?? null;

/** Oldest first. */
export const readOrderPayments = (db: LocalDb, orderId: string): readonly LocalPayment[] =>
  cachedRead(db, `payments:${orderId}`, () =>
    selectPayments(db, 'WHERE order_id = ? ORDER BY created_at, id', [orderId]),
  );

/** Oldest first. */
export const unsyncedPayments = (db: LocalDb): LocalPayment[] =>
  selectPayments(db, 'WHERE synced_at IS NULL ORDER BY created_at, id');

/** A payment is taken once: the same id again answers what is stored, whatever else it says. */
export function recordLocalPayment(db: LocalDb, payment: TakenPayment, createdAt: string): LocalPayment {
  db.run(
    `INSERT INTO local_payment (id, order_id, location_id, amount_cents, method, emission_type, customer_id, card_tx_id,
        lines, lottery_code, created_at)
      VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
      ON CONFLICT (id) DO NOTHING`,
    [
      payment.id,
      payment.orderId,
      payment.locationId,
      payment.amountCents,
      payment.method,
      payment.emissionType,
      payment.customerId,
      payment.cardTxId,
      payment.lines && JSON.stringify(payment.lines),
      payment.lotteryCode ?? null,
      createdAt,
    ],
  );
  return readLocalPayment(db, payment.id)!;
}

export function markPaymentSynced(db: LocalDb, id: string, serverPaymentId: string, syncedAt: string): void {
  db.run(
    `UPDATE local_payment SET server_payment_id = ?, synced_at = ?,
        refused_rule = NULL, refused_at = NULL, refused_command_id = NULL
      WHERE id = ?`,
    [serverPaymentId, syncedAt, id],
  );
}

/** A payment that the cloud has acknowledged stays so, whatever a late refusal says. */
export function markPaymentRefused(db: LocalDb, id: string, rule: string, commandId: string, refusedAt: string): void {
  db.run(
    `UPDATE local_payment SET refused_rule = ?, refused_at = ?, refused_command_id = ?
      WHERE id = ? AND synced_at IS NULL`,
    [rule, refusedAt, commandId, id],
  );
}

/** Answers false when a charge pays for it already: that one stays. */
export const attachCardTx = (db: LocalDb, id: string, cardTxId: string): boolean =>
  db.run('UPDATE local_payment SET card_tx_id = ? WHERE id = ? AND card_tx_id IS NULL', [cardTxId, id]) > 0;

export function markDocumentIssued(db: LocalDb, id: string, at: string): void {
  db.run('UPDATE local_payment SET document_at = ? WHERE id = ?', [at, id]);
}
