import { expect, test } from 'vitest';
import { payableDishes, selectableDishes, stepPickedQuantity } from './item-picks';

test('only dishes with unpaid units are offered', () => {
  const line = (id: string, type: string, unitPriceCents: number, status = 'fired') => ({
    id,
    type,
    unitPriceCents,
    status,
    quantity: 2,
  });
  const lines = [
    line('pizza', 'standard', 800),
    line('acqua', 'standard', 0),
    line('segue', 'course', 0),
    line('sconto', 'discount', -300),
    line('tolta', 'standard', 800, 'deleted'),
    line('coperto', 'cover', 200),
  ];
  const payable = payableDishes(
    selectableDishes(lines),
    new Map([
      ['pizza', 1],
      ['coperto', 3],
    ]),
  );
  expect(payable.map(({ dish, available }) => [dish.id, available])).toEqual([
    ['pizza', 1],
    ['acqua', 2],
  ]);
});

test('a pick grows up to what is unpaid, keeps its place, and goes when it reaches 0', () => {
  const a = (quantity: number) => ({ orderItemId: 'a', quantity });
  const b = { orderItemId: 'b', quantity: 1 };
  expect(stepPickedQuantity([b], 'a', 1, 2)).toEqual([b, a(1)]);
  expect(stepPickedQuantity([a(1), b], 'a', 1, 2)).toEqual([a(2), b]);
  expect(stepPickedQuantity([a(2), b], 'a', 1, 2)).toEqual([a(2), b]);
  expect(stepPickedQuantity([a(1), b], 'a', -1, 2)).toEqual([b]);
  expect(stepPickedQuantity([b], 'a', 1, 0)).toEqual([b]);
});
