import type { ModifierGroupKind, ModifierOptionRole } from '../../../../api/schema-enums';
import {
  attachKey,
  emptyGroupDraft,
  type ModifierAttach,
  type ModifierGroupDraft,
  type ModifierOptionDraft,
} from './modifier-group-draft';
import { roleIn } from './pricing-choice';

interface GroupFields {
  name: string;
  minSelect: number;
  maxSelect: number | null;
  pricingMode: 'add' | 'replace';
  kind: ModifierGroupKind;
}

export type CreateGroupStep = { op: 'createGroup'; sortOrder: number } & GroupFields & ModifierAttach;

/** One change in the cloud. A group without an id is the one that the same save has created. */
export type ModifierStep =
  | CreateGroupStep
  | ({ op: 'updateGroup'; id: string | null } & Partial<GroupFields>)
  | ({ op: 'createOption'; groupId: string | null } & Omit<ModifierOptionDraft, 'id'>)
  | { op: 'updateOption'; id: string; role: ModifierOptionRole | null }
  | { op: 'deleteOption'; id: string }
  | ({ op: 'attach' | 'detach'; groupId: string | null } & ModifierAttach)
  | { op: 'setExcluded'; groupId: string | null; productId: string; excluded: boolean };

/**
 * What turns the saved group into the draft, in the order it must be done. A creation that was never answered goes out
 * again as it was: whatever has changed since is a change of the group that it creates.
 */
export function diffModifierGroup(
  saved: ModifierGroupDraft | null,
  draft: ModifierGroupDraft,
  unanswered: CreateGroupStep | null = null,
): ModifierStep[] {
  if (saved?.id) return changesBetween(saved, draft);
  const creation = unanswered ?? creationOf(draft);
  return [creation, ...changesBetween(groupCreatedBy(creation, null), draft)];
}

function creationOf(draft: ModifierGroupDraft): CreateGroupStep {
  const [first] = draft.attaches;
  if (!first) throw new Error('target_required');
  return { op: 'createGroup', ...fieldsOf(draft), minSelect: 0, ...first, sortOrder: draft.sortOrder };
}

export const groupCreatedBy = (creation: CreateGroupStep, id: string | null): ModifierGroupDraft => {
  const { op: _op, scope, targetId, ...fields } = creation;
  return { ...emptyGroupDraft(fields.sortOrder), ...fields, id, attaches: [{ scope, targetId }] };
};

const fieldsOf = ({ name, minSelect, maxSelect, pricingMode, kind }: ModifierGroupDraft): GroupFields => ({
  name: name.trim(),
  minSelect,
  maxSelect,
  pricingMode,
  kind,
});

function changesBetween(saved: ModifierGroupDraft, draft: ModifierGroupDraft): ModifierStep[] {
  const groupId = saved.id;
  const minSelect = minimumMeanwhile(saved, draft);
  const exclude = (from: ModifierGroupDraft, other: ModifierGroupDraft, excluded: boolean) =>
    from.exclusions
      .filter((productId) => !other.exclusions.includes(productId))
      .map((productId) => ({ op: 'setExcluded', groupId, productId, excluded }) as const);
  const attach = (op: 'attach' | 'detach', from: ModifierGroupDraft, other: ModifierGroupDraft) => {
    const there = new Set(other.attaches.map(attachKey));
    return from.attaches
      .filter((place) => !there.has(attachKey(place)))
      .map(({ scope, targetId }) => ({ op, groupId, scope, targetId }) as const);
  };
  const roles = changedRoles(saved, draft);
  return [
    ...changedFields(saved, { ...saved, minSelect }),
    ...exclude(saved, draft, false),
    ...attach('detach', saved, draft),
    ...lostOptions(saved, draft),
    // Only the options of an ingredient group have a role, while it is one.
    ...roles.filter(({ role }) => role === null),
    ...changedFields({ ...saved, minSelect }, { ...draft, minSelect }),
    ...roles.filter(({ role }) => role !== null),
    ...draft.options
      .filter(({ id }) => id === null)
      .map((option) => {
        const { productId, sortOrder } = option;
        return { op: 'createOption', groupId, productId, role: roleIn(draft, option), sortOrder } as const;
      }),
    ...attach('attach', draft, saved),
    ...exclude(draft, saved, true),
    ...changedFields({ ...draft, id: groupId, minSelect }, draft),
  ];
}

/** No dish can be sold with a group that asks for more than it offers, and the line may break after any step. */
function minimumMeanwhile(saved: ModifierGroupDraft, draft: ModifierGroupDraft): number {
  const kept = new Set(draft.options.map(({ id }) => id));
  const offersSomething = saved.options.some(({ id }) => kept.has(id));
  return offersSomething ? Math.min(saved.minSelect, draft.minSelect) : 0;
}

function lostOptions(saved: ModifierGroupDraft, draft: ModifierGroupDraft): ModifierStep[] {
  const kept = new Set(draft.options.map(({ id }) => id));
  return saved.options.flatMap(({ id }) => (id === null || kept.has(id) ? [] : [{ op: 'deleteOption', id } as const]));
}

function changedRoles(saved: ModifierGroupDraft, draft: ModifierGroupDraft) {
  const before = new Map(saved.options.map(({ id, role }) => [id, role]));
  return draft.options.flatMap((option) => {
    const { id } = option;
    const role = roleIn(draft, option);
    return id === null || before.get(id) === role ? [] : [{ op: 'updateOption', id, role } as const];
  });
}

function changedFields(saved: ModifierGroupDraft, draft: ModifierGroupDraft): ModifierStep[] {
  const before = fieldsOf(saved);
  const changed = Object.entries(fieldsOf(draft)).filter(
    ([field, value]) => value !== before[field as keyof GroupFields],
  );
  return changed.length === 0 ? [] : [{ op: 'updateGroup', id: saved.id, ...Object.fromEntries(changed) }];
}
