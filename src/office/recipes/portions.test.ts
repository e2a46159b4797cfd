import { expect, test } from 'vitest';
import { consumePortions } from './portions';

test.each([
  [2, 5, 1, 3],
  [4, 4, 0, 0],
  [4, 1, 0, 3],
  [null, 12, 2, 0],
  [null, 13, 3, 5],
])('with %s portions open, %d more open %d packs and leave %d', (open, portions, packsOpened, openPortionsLeft) => {
  expect(consumePortions(open, portions, 6)).toEqual({ packsOpened, openPortionsLeft });
});

test('portions and packs are whole', () => {
  expect(() => consumePortions(0, -1, 6)).toThrow(new RangeError('portions must be an integer >= 0'));
  expect(() => consumePortions(0, 1, 0)).toThrow(new RangeError('portionsPerPack must be an integer > 0'));
});
