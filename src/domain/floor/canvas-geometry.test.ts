import { expect, test } from 'vitest';
import { clearPart, fitScale, floorBounds } from './canvas-geometry';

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

const at = (left: number, width = 80, top = 0) => ({ left, top, width, height: 80 });

test.each([
  ['one table between them', at(0, 280), [at(100)], at(0, 100)],
  ['two tables between them', at(0, 380), [at(100), at(200)], at(280, 100)],
  ['none between them', at(0, 280), [at(0, 80, 80)], at(0, 280)],
])('two tables joined over %s are read beside it', (_what, joined, others, clear) => {
  expect(clearPart(joined, others)).toEqual(clear);
});
