import { attachKey, newOptionDraft, type ModifierGroupDraft, type ModifierOptionDraft } from './modifier-group-draft';

/** What the operator has changed since `base`, on top of what the group has become meanwhile. */
export function rebaseDraft(
  base: ModifierGroupDraft,
  draft: ModifierGroupDraft,
  now: ModifierGroupDraft,
): ModifierGroupDraft {
  const changed = Object.keys(SINGLE).filter((field) => draft[field as Single] !== base[field as Single]);
  return {
    ...now,
    ...Object.fromEntries(changed.map((field) => [field, draft[field as Single]])),
    options: rebasedOptions(base.options, draft.options, now.options),
    attaches: rebasedList(base.attaches, draft.attaches, now.attaches, attachKey),
    exclusions: rebasedList(base.exclusions, draft.exclusions, now.exclusions, (id) => id),
  };
}

type Single = 'name' | 'minSelect' | 'maxSelect' | 'kind' | 'pricingMode';
const SINGLE: Record<Single, true> = { name: true, minSelect: true, maxSelect: true, kind: true, pricingMode: true };

function rebasedList<Item>(
  base: readonly Item[],
  mine: readonly Item[],
  now: readonly Item[],
  keyOf: (item: Item) => unknown,
): Item[] {
  const [before, wanted, there] = [base, mine, now].map((items) => new Set(items.map(keyOf))) as [
    Set<unknown>,
    Set<unknown>,
    Set<unknown>,
  ];
  const isTakenOut = (item: Item) => before.has(keyOf(item)) && !wanted.has(keyOf(item));
  const isNew = (item: Item) => !before.has(keyOf(item)) && !there.has(keyOf(item));
  return [...now.filter((item) => !isTakenOut(item)), ...mine.filter(isNew)];
}

function rebasedOptions(
  base: readonly ModifierOptionDraft[],
  mine: readonly ModifierOptionDraft[],
  now: readonly ModifierOptionDraft[],
): ModifierOptionDraft[] {
  const before = new Map(base.map((option) => [option.id, option]));
  const wanted = new Map(mine.map((option) => [option.id, option]));
  const kept = now
    .filter(({ id }) => wanted.has(id) || !before.has(id))
    .map((option) => {
      const role = wanted.get(option.id)?.role;
      return role === undefined || role === before.get(option.id)?.role ? option : { ...option, role };
    });
  return mine
    .filter(({ id, productId }) => id === null && !kept.some((option) => option.productId === productId))
    .reduce((options, { productId }) => [...options, newOptionDraft(options, productId)], kept);
}
