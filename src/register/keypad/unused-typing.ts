import { KEYPAD_EMPTY } from '../../domain/register/keypad';
import type { KeypadConfirmState } from './keypad-confirm-store';

/** Why money has to wait for what is typed; null when it needn't. Only the whole checkout can do something with a sum. */
export function unusedTypingText(typed: KeypadConfirmState, takesAll: boolean): string | null {
  if (typed.mode === null || typed.digits === KEYPAD_EMPTY) return null;
  const number = `«${typed.glyph} ${typed.displayText}»`;
  if (typed.canConfirm) return `${number} non è ancora confermato: confermalo, oppure cancellalo.`;
  if (!takesAll || typed.mode === 'quantity') return null;
  return typed.mode === 'amount'
    ? `${number} qui non vale: una parte si incassa in «Cassa». Se non serve, cancellalo.`
    : `${number} è rimasto sulla tastiera: cancellalo, e poi incassa.`;
}
