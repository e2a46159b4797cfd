import { leavesOut } from '../../domain/catalogue/left-out';
import type { CatalogModifierGroup, CatalogModifierOption } from '../../store/catalogue/records';
import { addModifierUnit, removeLastModifierUnit, unitsOf, type ModifierDraft } from './modifier-draft';
import { addUnitReason } from './modifier-limits';

/**
 * A group about one ingredient of the dish. One that lists several is like any other group, each option under its own
 * name: a single stepper would leave out the wrong ingredient.
 */
export const isIngredient = ({ kind, minSelect, options }: CatalogModifierGroup): boolean =>
  kind === 'ingredient' &&
  // Nothing can be left out twice, and the dish could not be sold.
  minSelect < 2 &&
  (['add', 'remove'] as const).every((role) => options.filter((option) => option.role === role).length < 2) &&
  new Set(options.flatMap(({ productId, role }) => (role ? [productId] : []))).size < 2;

/** A group may be called after its ingredient or anything else, so what the option says goes first. */
export const leftOutText = (optionName: string, groupName: string): string =>
  leavesOut(optionName) ? optionName : `Senza ${groupName}`;

/** An ingredient of the dish: the option that gives more of it, and the one that leaves it out. */
interface IngredientOptions {
  add?: CatalogModifierOption;
  remove?: CatalogModifierOption;
}

export type IngredientShape =
  | { kind: 'stepper'; add: CatalogModifierOption; remove?: CatalogModifierOption }
  | { kind: 'toggle'; remove: CatalogModifierOption }
  | { kind: 'none' };

export const ingredientOptionsOf = ({ options }: CatalogModifierGroup): IngredientOptions => ({
  add: options.find((option) => option.role === 'add'),
  remove: options.find((option) => option.role === 'remove'),
});

export function ingredientShapeOf(group: CatalogModifierGroup): IngredientShape {
  const { add, remove } = ingredientOptionsOf(group);
  if (add) return { kind: 'stepper', add, remove };
  return remove ? { kind: 'toggle', remove } : { kind: 'none' };
}

/** −1 without the ingredient, 0 the dish as it comes, above 0 the extra portions. */
export function ingredientLevel(draft: ModifierDraft, group: CatalogModifierGroup): number {
  const { add, remove } = ingredientOptionsOf(group);
  if (remove && unitsOf(draft, remove.id) > 0) return -1;
  return add ? unitsOf(draft, add.id) : 0;
}

export function ingredientInc(draft: ModifierDraft, group: CatalogModifierGroup): ModifierDraft {
  const { add, remove } = ingredientOptionsOf(group);
  if (ingredientLevel(draft, group) < 0) return removeLastModifierUnit(draft, remove!.id);
  return add ? addModifierUnit(draft, add) : draft;
}

export function ingredientDec(draft: ModifierDraft, group: CatalogModifierGroup): ModifierDraft {
  const { add, remove } = ingredientOptionsOf(group);
  const level = ingredientLevel(draft, group);
  if (level > 0) return removeLastModifierUnit(draft, add!.id);
  return level === 0 && remove ? addModifierUnit(draft, remove) : draft;
}

/** The way back to the dish as it comes is always open. */
export function ingredientIncReason(
  group: CatalogModifierGroup,
  chosenCount: number,
  draft: ModifierDraft,
  dishUnitPriceCents: number,
): string | undefined {
  const { add } = ingredientOptionsOf(group);
  if (!add || ingredientLevel(draft, group) < 0) return undefined;
  return addUnitReason(group, chosenCount, draft, add, dishUnitPriceCents);
}

export function ingredientDecReason(
  group: CatalogModifierGroup,
  chosenCount: number,
  draft: ModifierDraft,
  dishUnitPriceCents: number,
): string | undefined {
  const { remove } = ingredientOptionsOf(group);
  if (!remove || ingredientLevel(draft, group) !== 0) return undefined;
  return addUnitReason(group, chosenCount, draft, remove, dishUnitPriceCents);
}

export function ingredientPriceCents(draft: ModifierDraft, group: CatalogModifierGroup): number {
  const { add, remove } = ingredientOptionsOf(group);
  const level = ingredientLevel(draft, group);
  return level < 0 ? remove!.priceCents : (add?.priceCents ?? 0) * level;
}
