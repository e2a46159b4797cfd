import { parseHundredths } from '../../domain/money/typed-number';
import { centsDigitsToAmountText, KEYPAD_EMPTY, popKeypadDigit, pushKeypadDigits } from '../../domain/register/keypad';
import type { DigitKey } from '../../ui/kit/controls/pos-digit-pad';

/** The amount after a key of the digit pad. Digits come in from the right as cents, like on every cash register. */
export function amountTextAfterKey(text: string, key: DigitKey): string {
  const typed = String(parseHundredths(text) ?? KEYPAD_EMPTY);
  const digits = key === 'backspace' ? popKeypadDigit(typed) : pushKeypadDigits(typed, key);
  return digits === KEYPAD_EMPTY ? '' : centsDigitsToAmountText(digits);
}
