import type { CatalogModifierGroup, CatalogModifierOption } from '../../store/catalogue/records';
import { entryOf } from '../../sync/gestures/lines/chosen-modifiers';
import type { ModifierChoice } from '../../sync/gestures/lines/line-gesture';

/** One unit of an option. An option chosen twice stands twice in the draft, in the order of the taps. */
export type ModifierEntry = ModifierChoice;
export type ModifierDraft = readonly ModifierEntry[];

export const unitsOf = (draft: ModifierDraft, optionId: string): number =>
  draft.reduce((units, entry) => units + (entry.optionId === optionId ? 1 : 0), 0);

export const unitsInGroup = (draft: ModifierDraft, { options }: CatalogModifierGroup): number =>
  options.reduce((units, option) => units + unitsOf(draft, option.id), 0);

export const addModifierUnit = (draft: ModifierDraft, option: CatalogModifierOption): ModifierDraft => [
  ...draft,
  entryOf(option),
];

export function removeLastModifierUnit(draft: ModifierDraft, optionId: string): ModifierDraft {
  const last = draft.findLastIndex((entry) => entry.optionId === optionId);
  return last < 0 ? draft : draft.filter((_, place) => place !== last);
}

/** Takes the place of whatever else was chosen in the group. */
export function chooseSingleModifier(
  draft: ModifierDraft,
  { options }: CatalogModifierGroup,
  option: CatalogModifierOption,
): ModifierDraft {
  if (unitsOf(draft, option.id) > 0) return draft;
  const others = draft.filter((entry) => !options.some(({ id }) => id === entry.optionId));
  return [...others, entryOf(option)];
}
