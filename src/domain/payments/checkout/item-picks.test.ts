/*
 * Follows dishes from order lines to what guests can pick and pay piece by piece. The helpers
 * build sold dishes and their paid pieces with the real functions of sold-dish, so the tests also
 * depend on how those group options under a dish. Results are written as pieces left, id and price
 * of one piece.
 */
import { expect, test } from 'vitest';
import { paidPiecesOf, soldDishes } from '../../order-lines/sold-dish';
import { linesOfPieces, payableDishes, stepPickedQuantity } from './item-picks';

/**
 * Each line has 2 units unless changes say otherwise, so one paid unit leaves one.
 */
const line = (id: string, unitPriceCents: number, changes = {}) => ({
  id,
  parentId: null,
  type: 'standard' as const,
  status: 'fired' as const,
  name: id,
  unitPriceCents,
  quantity: 2,
  vatRateBasisPoints: 1000,
  ...changes,
});

/** Two of each, as some were paid before. */
function payable(paid: Record<string, number>, ...lines: ReturnType<typeof line>[]) {
  const units = new Map(Object.entries(paid));
  const dishes = soldDishes(lines);
  // Paid units are counted by order line, but payableDishes wants paid pieces by dish, so they are
  // converted first.
  return payableDishes(dishes, new Map(dishes.map((dish) => [dish.id, paidPiecesOf(dish, units)])));
}
const offered = (...given: Parameters<typeof payable>) =>
  payable(...given).map(({ dish, available }) => `${available} ${dish.id} ${dish.unitPriceCents}`);

// One of two pizzas is paid, which leaves 1; acqua fails on its price of 0.
test('only what costs something and is unpaid is offered', () => {
  const lines = [
    line('pizza', 800),
    line('acqua', 0),
    line('segue', 0, { type: 'course' }),
    line('sconto', -300, { type: 'discount' }),
    line('tolta', 800, { status: 'deleted' }),
    line('coperto', 200, { type: 'cover' }),
  ];
  expect(offered({ pizza: 1, coperto: 3 }, ...lines)).toEqual(['1 pizza 800']);
});

/**
 * Two olives on two pizzas make one for each piece, so a piece costs 800 + 100 = 900.
 */
const olives = (changes = {}) => line('olive', 100, { parentId: 'pizza', ...changes });

// A piece counts as paid whichever of its lines the payment named, so one paid unit leaves 1 of 2
// in each of the first three cases.
test.each([
  ['as one', { pizza: 1, olive: 1 }, 800, ['1 pizza 900']],
  ['without its olives, by an older till', { pizza: 1 }, 800, ['1 pizza 900']],
  ['by its olives alone, being on the house', { olive: 1 }, 0, ['1 pizza 100']],
  ['altogether', { pizza: 2, olive: 2 }, 800, []],
])('a dish that was paid %s', (_how, paid, priceCents, left) => {
  expect(offered(paid, line('pizza', priceCents), olives())).toEqual(left);
});

test('a dish is paid with all that it costs, and what costs nothing is in no payment', () => {
  const basil = line('basilico', 0, { parentId: 'pizza' });
  // Four olives on two pizzas are 2 for each piece, so picking 2 pieces pays for 4 olives. The
  // basil costs 0 and must not appear.
  const dishes = payable({}, line('pizza', 800), olives({ quantity: 4 }), basil);
  expect(linesOfPieces([{ orderItemId: 'pizza', quantity: 2 }], dishes)).toEqual([
    { orderItemId: 'pizza', quantity: 2 },
    { orderItemId: 'olive', quantity: 4 },
  ]);
  // One of the two pizzas has olives, and nobody can tell whose it is.
  expect(offered({}, line('pizza', 800), olives({ quantity: 1 }))).toEqual([]);
});

test('a pick grows up to what is unpaid, keeps its place, and goes when it reaches 0', () => {
  const a = (quantity: number) => ({ orderItemId: 'a', quantity });
  const b = { orderItemId: 'b', quantity: 1 };
  expect(stepPickedQuantity([b], 'a', 1, 2)).toEqual([b, a(1)]);
  expect(stepPickedQuantity([a(1), b], 'a', 1, 2)).toEqual([a(2), b]);
  // A step past the 2 available is cut back to 2 and is no error.
  expect(stepPickedQuantity([a(2), b], 'a', 1, 2)).toEqual([a(2), b]);
  expect(stepPickedQuantity([a(1), b], 'a', -1, 2)).toEqual([b]);
  // With nothing available the new quantity is 0, so no pick is added and the others stay.
  expect(stepPickedQuantity([b], 'a', 1, 0)).toEqual([b]);
});
