import type { CatalogCardTerminal } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { NO_TERMINAL_TEXT } from '../card-terminal-usable';
import { selectedCardTerminal } from '../terminal/chosen-terminal';

/**
 * Why a terminal can't be tried, or null. Whatever is shown, the till charges the terminal of the till that was confirmed
 * last, in front of another guest perhaps.
 */
export function trialOffReason(
  db: LocalDb,
  terminal: Pick<CatalogCardTerminal, 'id'> | null,
  unusableReason: string | null,
): string | null {
  if (!terminal) return NO_TERMINAL_TEXT;
  if (unusableReason !== null) return unusableReason;
  const isOfThisTill = selectedCardTerminal(db)?.posId === terminal.id;
  return isOfThisTill ? null : 'questo terminale si prova dopo aver confermato la sua cassa.';
}
