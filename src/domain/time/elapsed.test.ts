import { expect, test } from 'vitest';
import { elapsedSince } from './elapsed';

test.each([
  [-5, { unit: 'seconds', value: 0 }],
  [59.9, { unit: 'seconds', value: 59 }],
  [60, { unit: 'minutes', value: 1 }],
  [61 * 60, { unit: 'hours', value: 1 }],
  [47 * 3600, { unit: 'days', value: 1 }],
  [NaN, null],
])('%d seconds', (seconds, span) => {
  expect(elapsedSince(new Date(0), new Date(seconds * 1000))).toEqual(span);
});
