/*
 * Puts two questions to a card terminal: whether it answers at all, and how an unknown charge
 * ended. Neither opens a connection to a busy terminal. The second takes one of two paths: if the
 * charge still holds its own line, it waits there for the late answer; otherwise it starts a new
 * exchange and lets resolveUnknownFromTerminal decide whether the result belongs to the charge.
 */
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { activeTxForPos, cardTxById } from '../ledger/card-tx';
import { resolveUnknownFromTerminal, type TerminalQueryVerdict } from '../ledger/resolve-unknown';
import { askLastResult, probeTerminalStatus } from './card-exchanges';
import { cardTerminalOf, usableCardTerminal } from './chosen-terminal';
import { defaultCardTerminalDeps, type CardTerminalDeps } from './connect-over-tcp';
import type { ExchangeFailure } from './exchange-plan';
import { awaitLine, heldLine } from './open-lines';
import type { EcrStatusResponse } from './protocol/responses';

/** A terminal in the middle of a charge is asked nothing: it has one line. */
const isBusy = (db: LocalDb, posId: string) => activeTxForPos(db, posId) !== null || heldLine(posId) !== null;

export type CardTerminalProbe =
  | { kind: 'refused'; reason: 'no_terminal_selected' | 'terminal_busy' }
  | { kind: 'unreachable'; reason: ExchangeFailure }
  | ({ kind: 'reachable' } & Pick<EcrStatusResponse, 'dateTime' | 'statusCode' | 'swRelease'>);

export async function probeCardTerminal(
  db: LocalDb,
  deps: CardTerminalDeps = defaultCardTerminalDeps,
): Promise<CardTerminalProbe> {
  const terminal = usableCardTerminal(db);
  if (!terminal) return { kind: 'refused', reason: 'no_terminal_selected' };
  if (isBusy(db, terminal.posId)) return { kind: 'refused', reason: 'terminal_busy' };
  const answer = await probeTerminalStatus(deps, terminal.config);
  if (answer.kind === 'failed') return { kind: 'unreachable', reason: answer.reason };
  const { statusCode, dateTime, swRelease } = answer.value;
  return { kind: 'reachable', statusCode, dateTime, swRelease };
}

export type AskLastCardVerdict =
  | TerminalQueryVerdict
  | 'no_terminal_selected'
  /** On this very charge. */
  | 'still_at_work'
  /** On another one. */
  | 'terminal_busy'
  | 'unreachable';

const LATE_ANSWER_PATIENCE_MS = 10_000;

/** Asks the terminal how a charge ended that nobody is sure of. */
export async function askLastCardResult(
  db: LocalDb,
  txId: string,
  deps: CardTerminalDeps = defaultCardTerminalDeps,
): Promise<AskLastCardVerdict> {
  const tx = cardTxById(db, txId);
  // A missing row ends here too, with the same verdict.
  if (tx?.state !== 'unknown') return 'not_unknown';
  const line = heldLine(tx.posId);
  if (line?.txId === txId) {
    await awaitLine(line, LATE_ANSWER_PATIENCE_MS);
    // The line is freed after the attempt to write its answer, so the row is read again once the
    // wait is over.
    if (cardTxById(db, txId)?.state !== 'unknown') return 'resolved';
    // Comparing the line itself tells a wait that ran out from a line that closed without settling
    // the charge.
    return heldLine(tx.posId) === line ? 'still_at_work' : 'unproven';
  }
  // The terminal is looked up by the charge's own posId, since the till may use another one by
  // now.
  const terminal = cardTerminalOf(db, tx.posId);
  if (!terminal) return 'no_terminal_selected';
  if (isBusy(db, tx.posId)) return 'terminal_busy';

  const answer = await askLastResult(deps, terminal.config);
  if (answer.kind === 'failed') {
    log.warn('carta: l’ultimo esito non è arrivato', { txId, reason: answer.reason });
    return 'unreachable';
  }
  // The row may have changed during the network wait, so the state is checked again inside the
  // move.
  const verdict = resolveUnknownFromTerminal(db, txId, answer.value);
  if (verdict !== 'resolved') log.info('carta: l’ultimo esito non si attribuisce a questa riga', { txId, verdict });
  return verdict;
}
