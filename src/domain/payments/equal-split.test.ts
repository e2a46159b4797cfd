import { expect, test } from 'vitest';
import {
  deriveEqualSplit,
  equalSplitAmountCents,
  equalSplitShares,
  nextEqualSplitBase,
  type EqualSplitState,
  type PaymentFacts,
} from './equal-split';

const paid = (amountCents: number, fields: Partial<PaymentFacts> = {}): PaymentFacts => ({
  mode: 'custom',
  status: 'completed',
  method: 'cash',
  amountCents,
  splitParts: null,
  partsCovered: null,
  ...fields,
});
const share = (amountCents: number, partsCovered: number, splitParts: number) =>
  paid(amountCents, { mode: 'equal_split', partsCovered, splitParts });
const split = (baseCents: number, parts: number, paidParts: number): EqualSplitState => ({
  baseCents,
  parts,
  paidParts,
});

test.each([
  [1000, [334, 333, 333]],
  [-1000, [-334, -333, -333]],
  [1001, [251, 250, 250, 250]],
  [1, [1, 0, 0]],
])('%d cents in equal parts', (baseCents, shares) => {
  expect(equalSplitShares(baseCents, shares.length)).toEqual(shares);
  const lastTwo = equalSplitAmountCents(split(baseCents, shares.length, shares.length - 2), 2);
  expect(lastTwo).toBe(shares.at(-2)! + shares.at(-1)!);
});

test.each<[name: string, payments: PaymentFacts[], running: EqualSplitState | null]>([
  ['begins', [share(334, 1, 3)], split(1000, 3, 1)],
  ['begins with several parts', [share(667, 2, 3)], split(1000, 3, 2)],
  ['goes on', [share(334, 1, 3), share(333, 1, 3)], split(1000, 3, 2)],
  ['is over with its last part', [share(334, 1, 3), share(333, 1, 3), share(333, 1, 3)], null],
  ['takes what was due', [paid(100), share(300, 1, 3)], split(900, 3, 1)],
  ['begins anew when the parts change', [share(334, 1, 3), share(333, 1, 2)], split(666, 2, 1)],
  ['ends with another payment', [share(334, 1, 3), paid(100)], null],
  ['ends with a voucher', [share(334, 1, 3), paid(100, { status: 'deferred', method: 'voucher' })], null],
  [
    'outlives an invoice to follow',
    [share(334, 1, 3), paid(100, { status: 'deferred', method: 'fatturaASeguire' })],
    split(1000, 3, 1),
  ],
  ['needs sensible parts', [share(1000, 4, 3)], null],
  ['copes with any number of parts', [share(1, 1, 2 ** 40)], split(1000, 2 ** 40, 1)],
])('a split of 1000 %s', (_name, payments, running) => {
  expect(deriveEqualSplit(1000, payments)).toEqual(running);
});

const THIRD = share(1000, 1, 3);

test.each<[name: string, totalCents: number, payments: PaymentFacts[], left: number[] | null]>([
  ['two coffees after the first part', 3260, [THIRD], [1130, 1130]],
  ['and after the second', 3560, [THIRD, share(1130, 1, 3)], [1430]],
  ['as much as a part costs', 4000, [THIRD, THIRD], [2000]],
  ['a dish sent back', 2400, [THIRD], [700, 700]],
  ['a dish sent back, and one more part', 2400, [THIRD, share(700, 1, 3)], [700]],
  ['everything else sent back', 1000, [THIRD], null],
  ['nothing, and the rest divided anew', 3000, [THIRD, share(667, 1, 3)], [667, 666]],
  ['nothing, the rest divided anew, and then a coffee', 3130, [THIRD, share(667, 1, 3)], [732, 731]],
  ['a coffee, and the rest divided anew', 3130, [THIRD, share(710, 1, 3)], [710, 710]],
  ['all parts, and the rest begun anew', 3600, [THIRD, THIRD, THIRD, share(200, 1, 3)], [200, 200]],
])('a bill of 3000 in three, with %s', (_name, totalCents, payments, left) => {
  const running = deriveEqualSplit(totalCents, payments);
  expect(running && equalSplitShares(running.baseCents, running.parts).slice(running.paidParts)).toEqual(left);
});

test('the next shares come from the running split, or from the rest once it is unlocked', () => {
  const running = split(1000, 3, 1);
  expect(nextEqualSplitBase(running, { unlocked: false, remainingCents: 666 })).toEqual({
    baseCents: 1000,
    paidParts: 1,
  });
  expect(nextEqualSplitBase(running, { unlocked: true, remainingCents: 666 })).toEqual({
    baseCents: 666,
    paidParts: 0,
  });
  expect(nextEqualSplitBase(null, { unlocked: false, remainingCents: 450 })).toEqual({ baseCents: 450, paidParts: 0 });
});

test.each<[message: string, call: () => unknown]>([
  ['partsNow must be an integer >= 1', () => equalSplitAmountCents(split(0.5, 0, -1), 0)],
  ['paidParts must be an integer >= 0', () => equalSplitAmountCents(split(0.5, 0, -1), 1)],
  ['paidParts + partsNow must not exceed parts', () => equalSplitAmountCents(split(1000, 3, 2), 2)],
  ['baseCents must be a safe integer', () => equalSplitShares(0.5, 0)],
  ['parts must be an integer >= 1', () => equalSplitShares(100, 0)],
  ['orderTotalCents must be a safe integer', () => deriveEqualSplit(0.5, [])],
  ['amountCents must be a safe integer', () => deriveEqualSplit(100, [paid(Number.NaN)])],
])('%s', (message, call) => {
  expect(call).toThrow(new RangeError(message));
});
