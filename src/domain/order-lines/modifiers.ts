export interface ModifierGroupLimits {
  minSelect: number;
  /** Null for no maximum. */
  maxSelect: number | null;
}

export const isSingleChoiceGroup = (maxSelect: number | null) => maxSelect === 1;

export const hasRoomInGroup = (chosenCount: number, maxSelect: number | null) =>
  maxSelect === null || chosenCount < maxSelect;

export const isGroupCountValid = (chosenCount: number, { minSelect, maxSelect }: ModifierGroupLimits) =>
  chosenCount >= minSelect && (maxSelect === null || chosenCount <= maxSelect);

/** The price of one dish with its options; an option that takes something off has a negative price. */
export const modifierLineCents = (dishUnitPriceCents: number, optionPriceCents: readonly number[]) =>
  optionPriceCents.reduce((sum, cents) => sum + cents, dishUnitPriceCents);

/** A dish that already stands below zero may still be raised. */
export function modifierChangeGoesBelowZero(change: {
  dishUnitPriceCents: number;
  before: readonly number[];
  after: readonly number[];
}): boolean {
  const after = modifierLineCents(change.dishUnitPriceCents, change.after);
  return after < 0 && after < modifierLineCents(change.dishUnitPriceCents, change.before);
}

export const modifierAdditionGoesBelowZero = (addition: {
  dishUnitPriceCents: number;
  chosenOptionPriceCents: readonly number[];
  addedOptionPriceCents: number;
}) =>
  modifierChangeGoesBelowZero({
    dishUnitPriceCents: addition.dishUnitPriceCents,
    before: addition.chosenOptionPriceCents,
    after: [...addition.chosenOptionPriceCents, addition.addedOptionPriceCents],
  });

export interface ModifierQuantities {
  childQuantity: number;
  parentQuantity: number;
}

export const modifierUnitsPerDish = ({ childQuantity, parentQuantity }: ModifierQuantities) =>
  Math.max(1, parentQuantity > 0 ? Math.round(childQuantity / parentQuantity) : childQuantity);

/** What the modifier's quantity becomes when the dish goes to a new quantity. */
export const scaledModifierQuantity = (quantities: ModifierQuantities, newParentQuantity: number) =>
  modifierUnitsPerDish(quantities) * newParentQuantity;
