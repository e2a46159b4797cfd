import { expect, test } from 'vitest';
import { deriveSplitSuggestion, deriveTotals } from './payment-totals';

test('a deferred voucher lowers what is due, an invoice to follow only what is uncovered', () => {
  const payments = [
    { status: 'completed', method: 'cash', amountCents: 300n },
    { status: 'deferred', method: 'voucher', amountCents: 100n },
    { status: 'deferred', method: 'fatturaASeguire', amountCents: 50n },
    { status: 'failed', method: 'card', amountCents: 500n },
  ];
  expect(deriveTotals(1000n, payments)).toEqual({ paidCents: 300n, remainingCents: 600n, coveredCents: 550n });
});

test('the suggestion follows the split in the order of time, however the payments arrive', () => {
  const share = (amountCents: bigint, partsCovered: number, createdAt: string) => ({
    mode: 'equal_split',
    status: 'completed',
    method: 'cash',
    splitParts: 4,
    amountCents,
    partsCovered,
    createdAt,
  });
  const payments = [share(250n, 1, '2026-03-01T20:00:00.500Z'), share(501n, 2, '2026-03-01T20:00:00Z')];
  expect(deriveSplitSuggestion(1001n, payments, 9)).toEqual({ paidParts: 3, remainingParts: 1, baseCents: 1001 });
  expect(deriveSplitSuggestion(1001n, [], 9)).toEqual({ paidParts: 0, remainingParts: 9, baseCents: null });
});
