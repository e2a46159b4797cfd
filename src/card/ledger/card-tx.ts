import type { LocalDb, SqlRow, SqlValue } from '../../store/local-db';
import { log } from '../../platform/log';
import { memberOf, rowCodec, safeInteger, text, textOrNull } from '../../store/row-codec';

const CARD_TX_STATES = [
  'preparing',
  'sent',
  'awaiting_result',
  'approved',
  'declined',
  'aborted',
  // Nobody can say whether the guest has paid.
  'unknown',
] as const;

export type CardTxState = (typeof CARD_TX_STATES)[number];

/** Why nobody knows how a charge ended. */
export type UnknownReason =
  | 'aborted_after_ack'
  | 'aborted_after_send'
  | 'app_restart'
  | 'cloud_no_outcome'
  | 'connection_lost'
  | 'no_answer_after_ack'
  | 'unreadable_response';

/** Who said how a charge ended: the terminal by itself, the terminal when asked later, a person, or the cloud. */
export type ResolvedBy = 'operator' | 'server' | 'terminal' | 'terminal_query';

/** A charge of a card, written down before anything is sent. */
export interface CardTx {
  id: string;
  /** The card terminal, or the cloud's device; it takes one charge at a time. */
  posId: string;
  kind: 'payment' | 'reversal';
  /** The payment that a reversal gives back. */
  reversalOf: string | null;
  /** Null for a test charge. */
  orderId: string | null;
  amountCents: number;
  state: CardTxState;
  resultCode: string | null;
  authCode: string | null;
  maskedPan: string | null;
  /** The terminal's number of the transaction: the only key by which it can be asked about it later. */
  stan: string | null;
  /** As the terminal answered. */
  terminalId: string | null;
  printText: string | null;
  /** Of an aborted charge, what stopped it. */
  declineReason: string | null;
  unknownReason: UnknownReason | null;
  resolvedBy: ResolvedBy | null;
  resolvedAt: string | null;
  startedAt: string;
  updatedAt: string;
  /** The payment on this till that the charge is meant for, when it was recorded first. */
  paymentId: string | null;
  processorTxId: string | null;
  /** When somebody chose not to record an approved charge as a payment. */
  recordDismissedAt: string | null;
}

const CARD_TX = rowCodec<CardTx>('card_tx', {
  id: text,
  posId: text,
  kind: memberOf(['payment', 'reversal']),
  reversalOf: textOrNull,
  orderId: textOrNull,
  amountCents: safeInteger,
  state: memberOf(CARD_TX_STATES),
  resultCode: textOrNull,
  authCode: textOrNull,
  maskedPan: textOrNull,
  stan: textOrNull,
  terminalId: textOrNull,
  printText: textOrNull,
  declineReason: textOrNull,
  unknownReason: (cell, column) => textOrNull(cell, column) as UnknownReason | null,
  resolvedBy: (cell, column) => textOrNull(cell, column) as ResolvedBy | null,
  resolvedAt: textOrNull,
  startedAt: text,
  updatedAt: text,
  paymentId: textOrNull,
  processorTxId: textOrNull,
  recordDismissedAt: textOrNull,
});

/** A row that can't be read is nobody's charge: the others still count. */
function readable(row: SqlRow): CardTx[] {
  try {
    return [CARD_TX.decode(row)];
  } catch (error) {
    log.error('carta: transazione illeggibile', row.id, error);
    return [];
  }
}

const selectCardTxs = (db: LocalDb, which: string, params?: readonly SqlValue[]): CardTx[] =>
  db.all(`${CARD_TX.select} ${which}`, params).flatMap(readable);

export const writeCardTx = (db: LocalDb, tx: CardTx): void => CARD_TX.upsert(db, tx);

export const cardTxById = (db: LocalDb, id: string): CardTx | null =>
  selectCardTxs(db, 'WHERE id = ?', [id])[0] ?? null;

const IN_FLIGHT_STATES: readonly CardTxState[] = ['preparing', 'sent', 'awaiting_result'];
export const IN_FLIGHT = `state IN ('${IN_FLIGHT_STATES.join(`', '`)}')`;
export const isInFlight = ({ state }: CardTx): boolean => IN_FLIGHT_STATES.includes(state);

/** The charge that the terminal is at work on. */
export const activeTxForPos = (db: LocalDb, posId: string): CardTx | null =>
  selectCardTxs(db, `WHERE pos_id = ? AND ${IN_FLIGHT} ORDER BY started_at, rowid LIMIT 1`, [posId])[0] ?? null;

/** What waits for an answer comes first, then the newest. */
export const recentTxs = (db: LocalDb, limit: number): CardTx[] =>
  selectCardTxs(db, `ORDER BY state = 'unknown' DESC, started_at DESC, rowid DESC LIMIT ?`, [limit]);

/** Oldest first. */
export const unknownTxs = (db: LocalDb): CardTx[] =>
  selectCardTxs(db, `WHERE state = 'unknown' ORDER BY started_at, rowid`);

/** The charge that was begun last for the order. */
export const lastChargeOf = (db: LocalDb, orderId: string): Pick<CardTx, 'id' | 'state'> | null =>
  db.all<Pick<CardTx, 'id' | 'state'>>(
    `SELECT id, state FROM card_tx WHERE order_id = ? AND kind = 'payment' ORDER BY rowid DESC LIMIT 1`,
    [orderId],
  )[0] ?? null;
