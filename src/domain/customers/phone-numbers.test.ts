import { expect, test } from 'vitest';
import { normalizePhone, samePhone } from './phone-numbers';

test.each([
  ['+39 347 123 4567', '3471234567', true],
  ['0039 02 1234567', '021234567', true],
  // A mobile number of the 39x series, not a short one with the prefix.
  ['3921234567', '21234567', false],
  ['+39 392 123 4567', '3921234567', true],
  ['', '', false],
  ['+39 347 123 4567', null, false],
])('"%s" and "%s" are the same number: %s', (a, b, same) => {
  expect(samePhone(a, b)).toBe(same);
});

test.each([
  [' +39 (02) 12-34', '+39021234'],
  ['02+1234', '021234'],
  ['interno', null],
  [null, null],
])('"%s" is kept as %s', (phone, kept) => {
  expect(normalizePhone(phone)).toBe(kept);
});
