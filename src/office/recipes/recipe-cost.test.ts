import { expect, test } from 'vitest';
import { marginCents, recipeCostCents, type RecipeLine } from './recipe-cost';

const recipe = (...lines: [quantity: string, unitCost: string | null][]): RecipeLine[] =>
  lines.map(([quantity, unitCost]) => ({ quantity, unitCost }));

test.each([
  [recipe(['0.125', '1200.5']), 150, 0],
  [recipe(['0.5', '3']), 2, 0],
  [recipe([' -0.5 ', '3']), -2, 0],
  // Rounded line by line it would be 0.
  [recipe(['0.1', '3.3333'], ['0.1', '3.3333'], ['1', null]), 1, 1],
  [recipe(['1', null], ['2', null]), null, 2],
  [[], 0, 0],
])('%j costs %s', (lines, costCents, missingPrices) => {
  expect(recipeCostCents(lines)).toEqual({ costCents, missingPrices });
});

test.each([
  [['1,5', '3'], 'not a decimal: 1,5'],
  [['.5', '3'], 'not a decimal: .5'],
  [['1.0000', '3'], 'more than 3 decimals: 1.0000'],
  [['1', '3.00001'], 'more than 4 decimals: 3.00001'],
  [['2', '4503599627370496'], 'recipe cost exceeds a safe integer'],
] as const)('%j is refused', ([quantity, unitCost], message) => {
  expect(() => recipeCostCents([{ quantity, unitCost }])).toThrow(new RangeError(message));
});

test('the margin is what is left without VAT', () => {
  expect(marginCents(1220, 22, 300)).toBe(700);
  expect(() => marginCents(1220, 22, 0.5)).toThrow(new RangeError('costCents must be an integer'));
});
