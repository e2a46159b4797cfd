import { hasRoomInGroup, isSingleChoiceGroup, modifierChangeGoesBelowZero } from '../../domain/order-lines/modifiers';
import type { CatalogModifierGroup, CatalogModifierOption } from '../../store/catalogue/records';
import { addModifierUnit, chooseSingleModifier, type ModifierDraft } from './modifier-draft';

export const BELOW_ZERO_REASON = 'con questa scelta il piatto andrebbe sotto zero';

export const isMultiChoiceGroup = ({ maxSelect }: Pick<CatalogModifierGroup, 'maxSelect'>): boolean =>
  !isSingleChoiceGroup(maxSelect);

const tooMany = ({ name, maxSelect }: CatalogModifierGroup) => `«${name}» accetta al massimo ${maxSelect} voci`;

/** Why the group takes no further unit; undefined when it does. */
export function roomReason(group: CatalogModifierGroup, chosenCount: number): string | undefined {
  if (hasRoomInGroup(chosenCount, group.maxSelect)) return undefined;
  return isMultiChoiceGroup(group) ? tooMany(group) : `«${group.name}» accetta una sola voce`;
}

const pricesOf = (draft: ModifierDraft) => draft.map((entry) => entry.unitPriceCents);

export function belowZeroReason(
  dishUnitPriceCents: number,
  before: ModifierDraft,
  after: ModifierDraft,
): string | undefined {
  const change = { dishUnitPriceCents, before: pricesOf(before), after: pricesOf(after) };
  return modifierChangeGoesBelowZero(change) ? BELOW_ZERO_REASON : undefined;
}

export const addUnitReason = (
  group: CatalogModifierGroup,
  chosenCount: number,
  draft: ModifierDraft,
  option: CatalogModifierOption,
  dishUnitPriceCents: number,
): string | undefined =>
  roomReason(group, chosenCount) ?? belowZeroReason(dishUnitPriceCents, draft, addModifierUnit(draft, option));

export const chooseSingleReason = (
  group: CatalogModifierGroup,
  draft: ModifierDraft,
  option: CatalogModifierOption,
  dishUnitPriceCents: number,
): string | undefined => belowZeroReason(dishUnitPriceCents, draft, chooseSingleModifier(draft, group, option));

/** Why a group can't be left as it is. */
export function groupCountReason(group: CatalogModifierGroup, chosenCount: number): string | undefined {
  const { name, minSelect, maxSelect } = group;
  if (chosenCount < minSelect) {
    return minSelect === 1 ? `scegli una voce in «${name}»` : `scegli almeno ${minSelect} voci in «${name}»`;
  }
  return maxSelect !== null && chosenCount > maxSelect ? tooMany(group) : undefined;
}

export function groupCaption({ minSelect, maxSelect }: Pick<CatalogModifierGroup, 'minSelect' | 'maxSelect'>): string {
  if (maxSelect === null) return minSelect === 0 ? 'senza limite' : `almeno ${minSelect}`;
  if (minSelect === maxSelect) return `scegli ${maxSelect}`;
  if (minSelect > 0) return `da ${minSelect} a ${maxSelect}`;
  return maxSelect === 1 ? 'facoltativo' : `fino a ${maxSelect}`;
}
