/*
 * Pins down how keys build and shorten the entry, how it shows as cents, and which reason wins
 * when several block it.
 */
import { expect, test } from 'vitest';
import { centsDigitsToAmountText, keypadBlockOf, popKeypadDigit, pushKeypadDigits, type KeypadState } from './keypad';

// The limit is 9 digits: "12345678" still takes "9", but "00" would make ten and is refused whole
// instead of being cut to one zero.
test.each([
  ['0', '00', '0'],
  ['0', '5', '5'],
  ['12', '00', '1200'],
  ['12345678', '9', '123456789'],
  ['12345678', '00', '12345678'],
  ['12', ',', '12'],
  ['12', '', '12'],
])('%s and then the key "%s" gives %s', (digits, key, next) => {
  expect(pushKeypadDigits(digits, key)).toBe(next);
});

test('deleting ends at 0', () => {
  expect(['120', '7', '0'].map(popKeypadDigit)).toEqual(['12', '0', '0']);
});

test('digits show as an amount', () => {
  expect(['0', '5', '1234', '123456789'].map(centsDigitsToAmountText)).toEqual(['0,00', '0,05', '12,34', '1234567,89']);
});

// Rows with two obstacles fix their order: disabled before busy, busy before a missing selection,
// a missing number before a paid order.
test.each([
  [{ mode: null, disabled: true }, null],
  [{ disabled: true, busy: true }, 'no_write_permission'],
  [{ busy: true, selectionCount: 0 }, 'busy'],
  [{ selectionCount: 0 }, 'needs_line_selection'],
  [{ digits: '0' }, null],
  [{ mode: 'percent', digits: '0', orderPaidCents: 100 }, 'needs_a_number'],
  [{ mode: 'discount', selectionCount: 0, orderPaidCents: 100 }, 'order_already_paid'],
  [{ mode: 'quantity', orderPaidCents: 100 }, null],
] as [Partial<KeypadState>, string | null][])('the keypad with %o is blocked by %s', (state, block) => {
  const ready: KeypadState = {
    mode: 'amount',
    digits: '5',
    selectionCount: 1,
    disabled: false,
    busy: false,
    orderPaidCents: null,
  };
  expect(keypadBlockOf({ ...ready, ...state })).toBe(block);
});
