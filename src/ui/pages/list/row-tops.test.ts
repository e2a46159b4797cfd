import { expect, test } from 'vitest';
import { rowAt, rowTops } from './row-tops';

test('a list of several heights knows which row stands where', () => {
  const tops = rowTops([30, 70, 100], (height) => height);
  expect(tops).toEqual([0, 30, 100, 200]);
  expect([-5, 0, 29, 30, 99, 100, 500].map((y) => rowAt(tops, y))).toEqual([0, 0, 0, 1, 1, 2, 2]);
  expect(rowAt(rowTops([], Number), 50)).toBe(0);
});
