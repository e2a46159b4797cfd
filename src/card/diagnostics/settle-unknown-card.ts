import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { isAtCloudTerminal } from '../cloud/recovery';
import { cardTxById } from '../ledger/card-tx';
import { resolveUnknownByOperator } from '../ledger/resolve-unknown';
import { askLastCardResult } from '../terminal/ask-card-terminal';
import { heldLine } from '../terminal/open-lines';
import {
  askTerminalOutcomeText,
  NO_LONGER_UNKNOWN_TEXT,
  STILL_AT_WORK_TEXT,
  TERMINAL_UNREACHABLE_TEXT,
} from './unknown-card-texts';

export type CardAnswer = 'approved' | 'declined';

/** Writes what somebody read on the terminal's receipt. Answers what there is to say about it, if anything. */
export function answerUnknownCard(db: LocalDb, txId: string, answer: CardAnswer): string | null {
  try {
    const tx = cardTxById(db, txId);
    // The guest may still pay, and an answer can't be taken back.
    if (tx && (heldLine(tx.posId)?.txId === txId || isAtCloudTerminal(tx))) return STILL_AT_WORK_TEXT;
    const verdict = resolveUnknownByOperator(db, txId, answer);
    if (verdict === 'resolved') return null;
    log.warn('diagnostica carta: risposta non applicata', { txId, verdict });
    return NO_LONGER_UNKNOWN_TEXT;
  } catch (error) {
    log.error('diagnostica carta: risposta non registrata', { txId }, error);
    return 'la risposta non è stata registrata: riprova, la riga è ancora da chiarire.';
  }
}

/** Asks the terminal, and answers what came of it. */
export async function askAboutUnknownCard(db: LocalDb, txId: string): Promise<string> {
  try {
    return askTerminalOutcomeText(await onceDiskIsWell(() => askLastCardResult(db, txId)));
  } catch (error) {
    log.error('diagnostica carta: interrogazione dell’ultimo esito fallita', { txId }, error);
    return TERMINAL_UNREACHABLE_TEXT;
  }
}
