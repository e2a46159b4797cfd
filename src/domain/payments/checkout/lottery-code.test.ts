/*
 * Checks how typed lottery codes are cleaned and judged, and which checkouts and amounts take
 * part.
 */
import { expect, test } from 'vitest';
import { isValidLotteryCode, lotteryRowVisible, lotterySentToPrinter, normalizeLotteryCode } from './lottery-code';

test('a code is read as people type it', () => {
  expect(normalizeLotteryCode(' ab12 cd34\t')).toBe('AB12CD34');
  // The second code has eight characters but one is a dash; the third has nine.
  expect(['ab12 cd34', 'AB12-D34', 'AB12CD345', ''].map(isValidLotteryCode)).toEqual([true, false, false, false]);
});

test('only electronic receipts of one euro or more take part', () => {
  expect(lotteryRowVisible({ document: 'receipt', method: 'gateway' })).toBe(true);
  expect(lotteryRowVisible({ document: 'receipt', method: 'cash' })).toBe(false);
  expect(lotteryRowVisible({ document: 'invoice', method: 'card' })).toBe(false);
  // The limit itself counts: 100 cents is enough.
  expect([99, 100].map(lotterySentToPrinter)).toEqual([false, true]);
});
