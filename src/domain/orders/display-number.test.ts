/*
 * Covers a leading dash, plain digits, mixed text that stays as it is, and empty text.
 */
import { expect, it } from 'vitest';
import { displayNumberLabel } from './display-number';

it.each([
  ['12', '#12'],
  ['—7', '#7'],
  ['T3', 'T3'],
  ['3B', '3B'],
  ['', ''],
])('writes the number %s as %s', (number, label) => {
  expect(displayNumberLabel(number)).toBe(label);
});
