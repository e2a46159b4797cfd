import { expect, test } from 'vitest';
import { paymentModeBlock, paymentModeConfirmation } from './payment-mode-choice';

test.each([
  ['items', true, true, 'equal_split_in_progress'],
  ['items', false, true, 'paid_by_amount'],
  ['items', false, false, null],
  ['custom', true, true, null],
] as const)('mode %s, split %s, paid by amount %s: %s', (mode, equalSplitInProgress, paidByAmount, block) => {
  expect(paymentModeBlock(mode, { equalSplitInProgress, paidByAmount })).toBe(block);
});

test('only the change to a typed amount gives up a running split', () => {
  const ask = (current: 'full' | 'custom', next: 'custom' | 'items', equalSplitInProgress = true) =>
    paymentModeConfirmation(current, next, { equalSplitInProgress });
  expect(ask('full', 'custom')).toBe('equal_split_discarded');
  expect([ask('custom', 'custom'), ask('full', 'items'), ask('full', 'custom', false)]).toEqual([null, null, null]);
});
