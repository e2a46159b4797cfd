import { expect, test } from 'vitest';
import { fitScale, floorBounds } from './canvas-geometry';

test.each([
  [[], { width: 1, height: 1 }],
  [[{}], { width: 160, height: 160 }],
  [[{ x: 500, y: null, width: 120 }, ...Array.from({ length: 6 }, () => ({}))], { width: 660, height: 260 }],
])('%j fit on %j', (shapes, bounds) => {
  expect(floorBounds(shapes, 40)).toEqual(bounds);
});

test.each([
  [0, 800, 0.5],
  [2000, 800, 0.5],
  [1000, 800, 0.8],
  [500, 800, 1],
])('%d wide on %d is drawn at %d', (content, available, scale) => {
  expect(fitScale(content, available, 0.5)).toBe(scale);
});
