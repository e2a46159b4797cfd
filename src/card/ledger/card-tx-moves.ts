import { newId } from '../../platform/random/new-id';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import {
  activeTxForPos,
  cardTxById,
  IN_FLIGHT,
  writeCardTx,
  type CardTx,
  type CardTxState,
  type ResolvedBy,
  type UnknownReason,
} from './card-tx';

/** Once the request may have reached the terminal, no interruption proves that nothing was charged. */
const CARD_TX_TRANSITIONS: Record<CardTxState, readonly CardTxState[]> = {
  preparing: ['sent', 'aborted', 'unknown'],
  sent: ['awaiting_result', 'approved', 'declined', 'unknown'],
  awaiting_result: ['approved', 'declined', 'unknown'],
  unknown: ['approved', 'declined'],
  approved: [],
  declined: [],
  aborted: [],
};

const isClosed = ({ state }: CardTx) => CARD_TX_TRANSITIONS[state].length === 0;
const mayBecome = ({ state }: CardTx, next: CardTxState) => CARD_TX_TRANSITIONS[state].includes(next);

/** What whoever charged the card says about it. */
export interface TerminalOutcome {
  outcome: 'approved' | 'declined' | 'unknown';
  resultCode: string | null;
  terminalId?: string | null;
  authCode?: string | null;
  maskedPan?: string | null;
  stan?: string | null;
  declineReason?: string | null;
  processorTxId?: string | null;
}

/** What an outcome writes: a fact that it leaves out stays as it was. */
export const factsOf = (tx: CardTx, outcome: TerminalOutcome) => ({
  resultCode: outcome.resultCode,
  terminalId: outcome.terminalId ?? tx.terminalId,
  authCode: outcome.authCode ?? tx.authCode,
  maskedPan: outcome.maskedPan ?? tx.maskedPan,
  stan: outcome.stan ?? tx.stan,
  declineReason: outcome.declineReason ?? tx.declineReason,
});

type Changes = Partial<Omit<CardTx, 'id' | 'updatedAt'>>;

/** Reads the charge, judges it and writes it with nothing in between. */
export function moveCardTx<Verdict>(
  db: LocalDb,
  id: string,
  judge: (tx: CardTx, now: string) => { verdict: Verdict; changes?: Changes },
): Verdict {
  return db.transaction(() => {
    const tx = cardTxById(db, id);
    if (!tx) throw new Error(`card_tx: no transaction with id ${id}`);
    const updatedAt = houseInstant();
    const { verdict, changes } = judge(tx, updatedAt);
    if (changes) writeCardTx(db, { ...tx, ...changes, updatedAt });
    return verdict;
  });
}

export interface CardTxRequest {
  posId: string;
  orderId: string | null;
  amountCents: number;
  printText?: string;
  paymentId?: string | null;
}

export type BegunCardTx = { ok: true; tx: CardTx } | { ok: false; reason: 'terminal_busy'; blockedBy: CardTx };

/** Takes the terminal for one charge. A charge that nobody is sure of doesn't hold it. */
export function beginCardTx(db: LocalDb, request: CardTxRequest): BegunCardTx {
  const { posId, orderId, amountCents, printText = null, paymentId = null } = request;
  if (!Number.isSafeInteger(amountCents) || amountCents <= 0)
    throw new Error(`card_tx: amountCents must be a positive integer, got ${amountCents}`);
  return db.transaction(() => {
    const blockedBy = activeTxForPos(db, posId);
    if (blockedBy) return { ok: false, reason: 'terminal_busy', blockedBy };
    const now = houseInstant();
    const tx: CardTx = {
      id: newId(),
      posId,
      kind: 'payment',
      reversalOf: null,
      orderId,
      amountCents,
      state: 'preparing',
      resultCode: null,
      authCode: null,
      maskedPan: null,
      stan: null,
      terminalId: null,
      printText,
      declineReason: null,
      unknownReason: null,
      resolvedBy: null,
      resolvedAt: null,
      startedAt: now,
      updatedAt: now,
      paymentId,
      processorTxId: null,
      recordDismissedAt: null,
    };
    writeCardTx(db, tx);
    return { ok: true, tx };
  });
}

const advance = (db: LocalDb, id: string, state: CardTxState, more: Changes = {}) =>
  moveCardTx<'moved' | 'not_allowed'>(db, id, (tx) =>
    mayBecome(tx, state) ? { verdict: 'moved', changes: { ...more, state } } : { verdict: 'not_allowed' },
  );

export const markSent = (db: LocalDb, id: string) => advance(db, id, 'sent');
export const markAwaitingResult = (db: LocalDb, id: string) => advance(db, id, 'awaiting_result');
export const markUnknown = (db: LocalDb, id: string, unknownReason: UnknownReason) =>
  advance(db, id, 'unknown', { unknownReason });

export type SettleVerdict = 'already_settled' | 'conflict' | 'not_allowed' | 'settled';

export const settle = (db: LocalDb, id: string, outcome: TerminalOutcome, resolvedBy: ResolvedBy = 'terminal') =>
  moveCardTx<SettleVerdict>(db, id, (tx, now) => {
    const state = outcome.outcome;
    if (isClosed(tx)) return { verdict: tx.state === state ? 'already_settled' : 'conflict' };
    if (!mayBecome(tx, state)) return { verdict: 'not_allowed' };
    const processorTxId = outcome.processorTxId ?? tx.processorTxId;
    const closing: Changes =
      state === 'unknown'
        ? { unknownReason: tx.unknownReason ?? 'unreadable_response' }
        : { resolvedBy, resolvedAt: now };
    return { verdict: 'settled', changes: { ...factsOf(tx, outcome), processorTxId, ...closing, state } };
  });

const ABORTED_IN_FLIGHT = { sent: 'aborted_after_send', awaiting_result: 'aborted_after_ack' } as const;

/** Stops a charge: for good while nothing was sent, else without knowing how it goes on. */
export const abort = (db: LocalDb, id: string, reason?: string) =>
  moveCardTx<'aborted' | 'already_settled' | 'not_allowed' | 'unknown_in_flight'>(db, id, (tx, now) => {
    const { state } = tx;
    if (isClosed(tx)) return { verdict: 'already_settled' };
    if (state !== 'preparing' && state !== 'sent' && state !== 'awaiting_result') return { verdict: 'not_allowed' };
    const declineReason = reason ?? tx.declineReason;
    return state === 'preparing'
      ? { verdict: 'aborted', changes: { state: 'aborted', declineReason, resolvedBy: 'operator', resolvedAt: now } }
      : { verdict: 'unknown_in_flight', changes: { state: 'unknown', unknownReason: ABORTED_IN_FLIGHT[state] } };
  });

/** At the start no charge can be running: whatever was, has lost its answer with the app that waited for it. */
export const recoverOnBoot = (db: LocalDb): { movedToUnknown: number } => ({
  movedToUnknown: db.run(
    `UPDATE card_tx SET state = 'unknown', unknown_reason = 'app_restart', updated_at = ? WHERE ${IN_FLIGHT}`,
    [houseInstant()],
  ),
});
