/*
 * Checks that printed numbers come back in the spelling of the sample document, and that
 * formatting pads them without cutting.
 */
import { expect, test } from 'vitest';
import { formatPrintedNumber, parsePrintedNumber } from './printed-fiscal-number';

// In the second row "0012" shrinks to "12" like its two-character sample, while "0345" stays whole
// because "0344" has four characters.
test.each([
  [' 0012-0345 ', null, { zRepNumber: '0012', fiscalNumber: '0345' }],
  ['0012-0345', { zRepNumber: '12', fiscalNumber: '0344' }, { zRepNumber: '12', fiscalNumber: '0345' }],
  ['0000-0001', { zRepNumber: '9', fiscalNumber: '7' }, { zRepNumber: '0', fiscalNumber: '1' }],
  ['12-345', null, null],
  ['00120345', null, null],
])('%s after %o reads as %o', (text, sample, numbers) => {
  expect(parsePrintedNumber(text, sample)).toEqual(numbers);
});

test('numbers are filled to four digits, longer ones stay whole', () => {
  expect(formatPrintedNumber({ zRepNumber: '7', fiscalNumber: '10015' })).toBe('0007-10015');
});
