import type { CatalogModifierGroup, CatalogModifierOption } from '../../store/catalogue/records';
import { ingredientShapeOf, isIngredient } from './ingredient';

/** Up to this many rows are found faster by eye. */
export const MODIFIER_SEARCH_MIN_ROWS = 8;

const PLAIN_LETTERS: Readonly<Record<string, string>> = {
  à: 'a',
  è: 'e',
  é: 'e',
  ì: 'i',
  î: 'i',
  ò: 'o',
  ù: 'u',
};

/** Nobody types the accents of a menu during service. */
export const foldForSearch = (text: string): string =>
  text.toLowerCase().replace(/[àèéìîòù]/g, (letter) => PLAIN_LETTERS[letter]!);

export const matchesModifierSearch = (text: string, query: string): boolean =>
  foldForSearch(text).includes(foldForSearch(query.trim()));

export const modifierRowCount = (groups: readonly CatalogModifierGroup[]): number =>
  groups.reduce((rows, group) => {
    if (!isIngredient(group)) return rows + group.options.length;
    return ingredientShapeOf(group).kind === 'none' ? rows : rows + 1;
  }, 0);

export const shouldShowModifierSearch = (groups: readonly CatalogModifierGroup[]): boolean =>
  modifierRowCount(groups) > MODIFIER_SEARCH_MIN_ROWS;

interface VisibleModifierGroup {
  group: CatalogModifierGroup;
  options: readonly CatalogModifierOption[];
}

/** An ingredient is found by its own name: its options are called whatever the business called them. */
export function visibleModifierGroups(groups: readonly CatalogModifierGroup[], query: string): VisibleModifierGroup[] {
  if (query.trim() === '') return groups.map((group) => ({ group, options: group.options }));
  const found = ({ name }: { name: string }) => matchesModifierSearch(name, query);
  return groups.flatMap((group) => {
    if (isIngredient(group)) return found(group) ? [{ group, options: group.options }] : [];
    const options = group.options.filter(found);
    return options.length > 0 ? [{ group, options }] : [];
  });
}
