/*
 * Exercises the split of payments into receipt lines, from a residual built out of order lines and
 * earlier receipts. Fixed examples pin the cents of whole, partial and dish payments, and the
 * refusals. A randomised run then pays off 300 orders step by step, feeding the lines of each
 * payment back into the next residual, and checks that gross and net agree at each rate. Prices
 * include VAT and rates are in basis points.
 */
import { expect, test } from 'vitest';
import type { PaymentMode } from '../payment-vocabulary';
import { allocatePaymentLines, type AllocationOptions } from './payment-allocation';
import { PaymentAllocationError } from './payment-allocation-error';
import type { AllocationItem, ReceiptLine } from './receipt-line';
import { buildResidualByRate, sumByRate } from './residual-by-rate';

/**
 * The description doubles as the id, which is why a chosen pizza later shows 'Pizza' as its
 * sourceOrderItemId.
 */
const item = (description: string, quantity: number, unitPriceCents: bigint, vatRate: number): AllocationItem => ({
  id: description,
  description,
  quantity,
  unitPriceCents,
  vatRate,
});

const at = (vatRate: number, cents: bigint): [number, bigint] => [vatRate, cents];

/**
 * The discount stands first on purpose, so that a receipt with it last proves the reordering. Rate
 * 1000 sells 1600 - 300 = 1300 and rate 2200 sells 1200, 2500 in all; the line at 0 must not be
 * printed.
 */
const DINNER = [
  item('Sconto', 1, -300n, 1000),
  item('Pizza', 2, 800n, 1000),
  item('Segue', 1, 0n, 1000),
  item('Vino', 1, 1200n, 2200),
];

/**
 * Order lines name their rate vatRateBasisPoints and allocation items vatRate, so the rate is
 * copied across. A refused residual throws here, which keeps a bad fixture from passing as an
 * empty map.
 */
function residualOf(items: readonly AllocationItem[], receipted: readonly ReceiptLine[] = []) {
  const residual = buildResidualByRate(
    items.map((line) => ({ ...line, vatRateBasisPoints: line.vatRate })),
    receipted,
  );
  if (!residual.ok) throw new Error(residual.rule);
  return residual.residualByRate;
}

const asRows = (lines: readonly ReceiptLine[]) =>
  lines.map((line) => [
    line.description,
    line.quantity,
    line.vatRate,
    line.grossCents,
    line.taxableCents,
    line.vatCents,
  ]);

// The net of rate 1000 is 1300 / 1.1, rounded to 1182. The discount takes -273 of it, so the
// pizzas must carry 1182 + 273 = 1455.
test('the whole bill in one payment lists its dishes, discounts last, and nets to what each rate sold', () => {
  const residual = residualOf(DINNER);
  const lines = allocatePaymentLines(residual, 'full', { itemizeWith: DINNER });
  expect(asRows(lines)).toEqual([
    ['Pizza', 2, 1000, 1600n, 1455n, 145n],
    ['Vino', 1, 2200, 1200n, 984n, 216n],
    ['Sconto', 1, 1000, -300n, -273n, -27n],
  ]);
  // A closing payment settles amounts and not chosen order lines, so its dishes carry no source
  // id.
  expect(lines.every((line) => line.sourceOrderItemId === null)).toBe(true);
  // An amount equal to the whole residual has to give the same receipt as mode full.
  expect(allocatePaymentLines(residual, 'custom', { amountCents: 2500n, itemizeWith: DINNER })).toEqual(lines);
});

// 1000 of 2500 splits 520 to 480 over the rates, which leaves 780 and 720. The dishes still add up
// to 1300 and 1200, so the second payment can't list them and falls back to one line for each
// rate.
test('what one payment leaves is settled rate by rate by the next', () => {
  const first = allocatePaymentLines(residualOf(DINNER), 'custom', { amountCents: 1000n, itemizeWith: DINNER });
  expect(asRows(first)).toEqual([
    ['Pagamento parziale', 1, 1000, 520n, 473n, 47n],
    ['Pagamento parziale', 1, 2200, 480n, 393n, 87n],
  ]);
  const last = allocatePaymentLines(residualOf(DINNER, first), 'full', { itemizeWith: DINNER });
  expect(asRows(last)).toEqual([
    ['Pagamento', 1, 1000, 780n, 709n, 71n],
    ['Pagamento', 1, 2200, 720n, 590n, 130n],
  ]);
});

// The residual is an empty map because mode items doesn't read it.
test('chosen dishes are receipted at their own price, with the order line and the group they come from', () => {
  const pizza = { ...item('Pizza', 1, 800n, 1000), groupKey: 'k', groupRole: 'parent' as const };
  expect(allocatePaymentLines(new Map(), 'items', { items: [pizza] })).toEqual([
    {
      description: 'Pizza',
      quantity: 1,
      unitPriceCents: 800n,
      vatRate: 1000,
      grossCents: 800n,
      taxableCents: 727n,
      vatCents: 73n,
      sourceOrderItemId: 'Pizza',
      groupKey: 'k',
      groupRole: 'parent',
    },
  ]);
});

// In the tie each rate is due 50.5 cents. The odd cent goes to 400 though the map names 1000
// first, because rates are sorted before the split.
test.each([
  ['a tie goes to the lower rate', [at(1000, 100n), at(400, 100n)], 101n, [at(400, 51n), at(1000, 50n)]],
  ['a settled rate gets no line', [at(1000, 500n), at(2200, 0n)], 200n, [at(1000, 200n)]],
  ['a rate without a share gets no line', [at(1000, 1000n), at(2200, 1n)], 10n, [at(1000, 10n)]],
])('%s', (_, residual, amountCents, shares) => {
  const lines = allocatePaymentLines(new Map(residual), 'equal_split', { amountCents });
  expect(lines.map((line) => [line.vatRate, line.grossCents])).toEqual(shares);
});

test('however an order is paid, every rate is receipted for what it sold, and dishes net to the same as one line', () => {
  let seed = 7;
  // A fixed seed repeats the same orders on each run, so a failure can be reproduced. The result
  // runs from 0 to below - 1, and the product stays under 2 ** 53, so it is exact.
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below;
  // Net cents go in under the name grossCents just to reuse the sum by rate.
  const taxableByRate = (lines: readonly ReceiptLine[]) =>
    sumByRate(lines.map(({ vatRate, taxableCents }) => ({ vatRate, grossCents: taxableCents })));

  for (let round = 0; round < 300; round++) {
    // Each discount is smaller than the price of one piece of its dish, so no rate can fall to 0
    // or below and residualOf can't throw.
    const items = Array.from({ length: 1 + random(8) }, () => {
      const cents = 1 + random(3000);
      const vatRate = [400, 500, 1000, 2200][random(4)]!;
      return [
        item('Piatto', 1 + random(4), BigInt(cents), vatRate),
        item('Sconto', 1, BigInt(-random(cents)), vatRate),
      ];
    }).flat();
    const receipted: ReceiptLine[] = [];
    // The loop ends because each payment takes at least 1 cent, and its lines are checked to add
    // up to the amount asked.
    for (;;) {
      const residual = residualOf(items, receipted);
      const due = [...residual.values()].reduce((sum, cents) => sum + cents, 0n);
      if (due === 0n) break;
      // One draw in three settles the rest, so that closing payments come up both as the first and
      // as a later one.
      const amountCents = random(3) === 0 ? due : BigInt(1 + random(Number(due)));
      const lines = allocatePaymentLines(residual, 'custom', { amountCents, itemizeWith: items });
      expect(lines.reduce((sum, line) => sum + line.grossCents, 0n)).toBe(amountCents);
      // The same payment without dishes is the yardstick: listing them may not move a cent of net
      // between rates.
      const plainLines = allocatePaymentLines(residual, 'custom', { amountCents });
      expect(taxableByRate(lines)).toEqual(taxableByRate(plainLines));
      receipted.push(...lines);
    }
    expect(sumByRate(receipted)).toEqual(residualOf(items));
  }
});

// With 0 owed, each refusal shows which check comes first: a missing amount counts as 0 and is
// invalid before it is compared with the residual.
test.each([
  ['items', {}, 'no_items'],
  ['full', {}, 'nothing_to_pay'],
  ['custom', {}, 'invalid_amount'],
  ['custom', { amountCents: 1n }, 'amount_exceeds_residual'],
] as [PaymentMode, AllocationOptions, string][])(
  'a settled order refuses mode %s with %o: %s',
  (mode, options, rule) => {
    expect(() => allocatePaymentLines(new Map([[1000, 0n]]), mode, options)).toThrow(
      expect.objectContaining({ code: 'PAYMENT_ALLOCATION_ERROR', name: 'PaymentAllocationError', rule }),
    );
  },
);

test('amounts that are negative or too large for exact arithmetic are refused, never rounded', () => {
  // The total is 4 and would pass, so this shows that each rate is checked and not just the sum.
  const owed = new Map([at(1000, -1n), at(2200, 5n)]);
  expect(() => allocatePaymentLines(owed, 'full')).toThrow(PaymentAllocationError);
  expect(() => allocatePaymentLines(new Map([at(1000, 2n ** 53n)]), 'full')).toThrow(
    'grossCents (9007199254740992) is outside the safe integer range for money math',
  );
});

test('a residual is never negative: a discount beyond its rate is refused, receipts beyond the sales leave 0', () => {
  const sold = (vatRateBasisPoints: number, unitPriceCents: bigint) => ({
    vatRateBasisPoints,
    unitPriceCents,
    quantity: 1,
  });
  expect(buildResidualByRate([sold(1000, 800n), sold(2200, 50n), sold(2200, -100n)], [])).toEqual({
    ok: false,
    rule: 'discount_exceeds_rate_gross',
    vatRateBasisPoints: 2200,
    grossCents: -50n,
  });
  // Receipts state 1000 of the 1300 sold, so 300 is due, though the rates still add up to 500.
  // Rate 400 was never sold: it gets no entry, but its 100 counts against the amount due.
  const receipted = [
    { vatRate: 1000, grossCents: 900n },
    { vatRate: 400, grossCents: 100n },
  ];
  expect(buildResidualByRate([sold(1000, 800n), sold(2200, 500n)], receipted)).toEqual({
    ok: true,
    residualByRate: new Map([at(1000, 0n), at(2200, 500n)]),
    dueCents: 300n,
  });
});
