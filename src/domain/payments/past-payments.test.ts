import { expect, test } from 'vitest';
import { depositRows, itemPaymentMark, paidByAmount, paidFraction, type PastPayment } from './past-payments';

const payment = (facts: Partial<PastPayment>): PastPayment => ({
  id: 'p',
  mode: 'custom',
  method: 'cash',
  status: 'completed',
  amountCents: 500,
  splitParts: null,
  partsCovered: null,
  ...facts,
});

test.each([
  [{}, true],
  [{ mode: 'equal_split', status: 'deferred', method: 'voucher' }, true],
  [{ status: 'deferred', method: 'fatturaASeguire' }, true],
  [{ status: 'failed' }, false],
  [{ mode: 'items' }, false],
] as [Partial<PastPayment>, boolean][])(
  'a payment with %o settles part of the bill by amount: %s',
  (facts, expected) => {
    expect(paidByAmount([payment({ mode: 'full' }), payment(facts)])).toBe(expected);
  },
);

test('deposits list the payments by amount, failed ones too', () => {
  const rows = depositRows([payment({ id: 'a', status: 'failed' }), payment({ id: 'b', mode: 'items' })]);
  expect(rows).toEqual([{ id: 'a', mode: 'custom', method: 'cash', amountCents: 500, partsCovered: 0, splitParts: 0 }]);
});

test.each([
  [5, 3, { paidQuantity: 3, quantity: 3, complete: true, kind: 'complete' }],
  [1, 3, { paidQuantity: 1, quantity: 3, complete: false, kind: 'partial' }],
  [-1, 3, { paidQuantity: 0, quantity: 3, complete: false, kind: 'none' }],
  [0, 0, { paidQuantity: 0, quantity: 0, complete: false, kind: 'none' }],
])('%i paid of %i', (paid, quantity, mark) => {
  expect(itemPaymentMark(paid, quantity)).toEqual(mark);
});

test.each([
  [0, 0, 0],
  [1000, 250, 0.75],
  [1000, 1200, 0],
  [1000, -5, 1],
])('of %i with %i left, %d is paid', (total, remaining, fraction) => {
  expect(paidFraction(total, remaining)).toBe(fraction);
});
