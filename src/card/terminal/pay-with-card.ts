import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import {
  cardTxRef,
  noteCharge,
  refusalOf,
  tellStage,
  type CardChargeRequest,
  type CardPaymentOutcome,
} from '../card-payment-outcome';
import { cardTxById, isInFlight, type CardTx, type UnknownReason } from '../ledger/card-tx';
import { abort, beginCardTx, markAwaitingResult, markSent, markUnknown, settle } from '../ledger/card-tx-moves';
import { runCardPayment } from './card-exchanges';
import { usableCardTerminal, type UsableCardTerminal } from './chosen-terminal';
import { defaultCardTerminalDeps, type CardTerminalDeps } from './connect-over-tcp';
import type { CardExchangeResult, ExchangeStage } from './exchange-plan';
import { freeLine, heldLine, holdLine } from './open-lines';
import { CardProtocolError } from './protocol/card-protocol-error';
import { MAX_CARD_AMOUNT_CENTS } from './protocol/requests';
import type { EcrPaymentResponse } from './protocol/responses';

/** Charges a card on this till's terminal. The charge is written down before anything is sent. */
export async function payWithCard(
  db: LocalDb,
  request: CardChargeRequest,
  deps: CardTerminalDeps = defaultCardTerminalDeps,
): Promise<CardPaymentOutcome> {
  const { orderId, amountCents, printText, paymentId } = request;
  if (!Number.isSafeInteger(amountCents)) throw new CardProtocolError('amount_out_of_range');
  if (amountCents <= 0 || amountCents > MAX_CARD_AMOUNT_CENTS)
    return { kind: 'refused', reason: 'amount_out_of_range' };
  const terminal = usableCardTerminal(db);
  if (!terminal) return { kind: 'refused', reason: 'no_terminal_selected' };
  const { posId } = terminal;
  const begun = beginCardTx(db, { posId, orderId, amountCents, printText, paymentId });
  if (!begun.ok) {
    log.warn('carta: apparecchio occupato', { posId, blockedBy: begun.blockedBy.id });
    return { kind: 'refused', reason: 'terminal_busy' };
  }

  const { tx } = begun;
  let end: Payment | undefined;
  try {
    tellStage(request, 'preparing');
    const ended = (end = await charge(db, tx, terminal, request, deps));
    await noteCharge(request, () => recordEnd(db, tx.id, ended));
  } finally {
    await noteCharge(request, () => releaseTerminal(db, tx.id));
  }
  return noteCharge(request, () => outcomeOf(db, tx, end!));
}

type Payment = CardExchangeResult<EcrPaymentResponse>;

async function charge(
  db: LocalDb,
  tx: CardTx,
  { posId, config }: UsableCardTerminal,
  request: CardChargeRequest,
  deps: CardTerminalDeps,
): Promise<Payment> {
  const { amountCents, printText, signal } = request;
  const before = heldLine(posId)?.txId;
  await freeLine(posId);
  const last = before === undefined ? null : await noteCharge(request, () => cardTxById(db, before));
  const isPaid = last?.state === 'approved' && tx.orderId !== null && last.orderId === tx.orderId;
  if (isPaid && !tx.paymentId) {
    await noteCharge(request, () => abort(db, tx.id, 'paid_before'));
    return { kind: 'failed', reason: 'aborted' };
  }
  const onState = (stage: ExchangeStage) => {
    advance(db, tx.id, stage);
    tellStage(request, stage);
  };
  const end = await runCardPayment(deps, { config, amountCents, printText, onState, signal });
  if (end.kind === 'failed' && end.openLine) holdLine(db, posId, tx.id, end.openLine);
  return end;
}

const ADVANCE = { sent: markSent, awaiting_result: markAwaitingResult };

function advance(db: LocalDb, txId: string, stage: ExchangeStage): void {
  if (ADVANCE[stage](db, txId) === 'moved') return;
  log.warn('carta: avanzamento rifiutato dalla tabella delle transizioni', { txId, stage });
  // A charge that isn't written down as sent could later pass for one that never was.
  if (stage === 'sent') throw new Error(`charge ${txId} may not be sent`);
}

const UNKNOWN_AFTER: Record<string, UnknownReason> = {
  no_answer: 'no_answer_after_ack',
  unreadable_response: 'unreadable_response',
};

function recordEnd(db: LocalDb, txId: string, end: Payment): void {
  if (end.kind === 'result') {
    if (settle(db, txId, end.value) === 'conflict')
      log.error('carta: esito in conflitto con una riga già chiusa', { txId });
    return;
  }
  const { reason } = end;
  if (reason === 'aborted' || cardTxById(db, txId)?.state === 'preparing') abort(db, txId, reason);
  else markUnknown(db, txId, UNKNOWN_AFTER[reason] ?? 'connection_lost');
}

/** Whatever happened, the next guest can pay. */
function releaseTerminal(db: LocalDb, txId: string): void {
  const tx = cardTxById(db, txId);
  if (!tx || !isInFlight(tx)) return;
  log.error('carta: la riga è rimasta in volo, la corsia si rilascia qui', { txId, state: tx.state });
  abort(db, txId, 'porta_uscita_senza_esito');
}

function outcomeOf(db: LocalDb, begun: CardTx, end: Payment): CardPaymentOutcome {
  const tx = cardTxRef(begun);
  const row = cardTxById(db, begun.id);
  if (!row) log.error('carta: la riga della transazione è sparita', { txId: begun.id });
  switch (row?.state) {
    case 'approved': {
      const { authCode, maskedPan, terminalId, stan } = row;
      const resultCode = row.resultCode ?? '';
      return { kind: 'approved', tx, resultCode, authCode, maskedPan, terminalId, stan, processorTxId: null };
    }
    case 'declined':
      return { kind: 'declined', tx, resultCode: row.resultCode ?? '', declineReason: row.declineReason };
    case 'aborted':
      return (
        refusalOf(row) ?? { kind: end.kind === 'failed' && end.reason !== 'aborted' ? 'unreachable' : 'aborted', tx }
      );
    default: {
      const reason = row?.unknownReason ?? 'connection_lost';
      return { kind: 'unknown', tx, reason: reason === 'app_restart' ? 'connection_lost' : reason };
    }
  }
}
