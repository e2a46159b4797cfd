/*
 * Pins down the limits of option groups, the floor of zero under a dish's price, and the
 * conversion of a modifier's quantity to units per dish.
 */
import { expect, test } from 'vitest';
import {
  hasRoomInGroup,
  isGroupCountValid,
  modifierAdditionGoesBelowZero,
  modifierUnitsPerDish,
  scaledModifierQuantity,
} from './modifiers';

test('how many options a group takes', () => {
  expect([hasRoomInGroup(1, 2), hasRoomInGroup(2, 2), hasRoomInGroup(5, null)]).toEqual([true, false, true]);
  expect(isGroupCountValid(0, { minSelect: 1, maxSelect: null })).toBe(false);
  expect(isGroupCountValid(2, { minSelect: 2, maxSelect: 2 })).toBe(true);
  expect(isGroupCountValid(3, { minSelect: 0, maxSelect: 2 })).toBe(false);
});

// 500 - 300 - 200 is exactly 0 and passes, while another -300 gives -100. From -100, adding 50 or
// 0 does not lower the price, so neither is refused.
test.each([
  [[-300], -200, false],
  [[-300], -300, true],
  [[-600], 50, false],
  [[-600], 0, false],
])(
  'a dish of 500 with options at %j takes one more at %d',
  (chosenOptionPriceCents, addedOptionPriceCents, refused) => {
    expect(
      modifierAdditionGoesBelowZero({ dishUnitPriceCents: 500, chosenOptionPriceCents, addedOptionPriceCents }),
    ).toBe(refused);
  },
);

// 5 / 2 rounds up to 3, 1 / 3 rounds to 0 but is lifted to 1, and without dishes the extras count
// as they are.
test.each([
  [3, 2, 2],
  [5, 2, 3],
  [1, 3, 1],
  [4, 0, 4],
  [0, 0, 1],
])('%d extras on %d dishes are %d for each', (childQuantity, parentQuantity, units) => {
  expect(modifierUnitsPerDish({ childQuantity, parentQuantity })).toBe(units);
  expect(scaledModifierQuantity({ childQuantity, parentQuantity }, 4)).toBe(units * 4);
});
