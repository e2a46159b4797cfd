import type { CatalogModifierGroup } from '../../store/catalogue/records';
import { isIngredient, leftOutText } from './ingredient';
import type { ModifierDraft, ModifierEntry } from './modifier-draft';

interface IngredientMeta {
  groupName: string;
  role: 'add' | 'remove';
}

export function ingredientMetaByOptionId(groups: readonly CatalogModifierGroup[]): Map<string, IngredientMeta> {
  const metas = new Map<string, IngredientMeta>();
  for (const { name: groupName, options } of groups.filter(isIngredient)) {
    for (const { id, role } of options) if (role) metas.set(id, { groupName, role });
  }
  return metas;
}

export function draftRowLabel(
  { optionId, name }: ModifierEntry,
  units: number,
  ingredients: ReadonlyMap<string, IngredientMeta>,
): string {
  const ingredient = ingredients.get(optionId);
  if (ingredient?.role === 'remove') return leftOutText(name, ingredient.groupName);
  const label = ingredient?.groupName ?? name;
  return units === 1 ? label : `${units}× ${label}`;
}

export interface DraftRow {
  optionId: string;
  label: string;
  priceCents: number;
}

/** One row an option, in the order in which they were first chosen. */
export function draftRows(draft: ModifierDraft, ingredients: ReadonlyMap<string, IngredientMeta>): DraftRow[] {
  const chosen = new Map<string, { entry: ModifierEntry; units: number }>();
  for (const entry of draft) {
    const row = chosen.get(entry.optionId);
    if (row) row.units++;
    else chosen.set(entry.optionId, { entry, units: 1 });
  }
  return [...chosen.values()].map(({ entry, units }) => ({
    optionId: entry.optionId,
    label: draftRowLabel(entry, units, ingredients),
    priceCents: entry.unitPriceCents * units,
  }));
}
