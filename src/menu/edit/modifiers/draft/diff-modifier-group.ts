import type { ModifierGroupKind, ModifierOptionRole } from '../../../../api/schema-enums';
import {
  attachKey,
  emptyGroupDraft,
  type ModifierAttach,
  type ModifierGroupDraft,
  type ModifierOptionDraft,
} from './modifier-group-draft';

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
  return { op: 'createGroup', ...fieldsOf(draft), ...first, sortOrder: draft.sortOrder };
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
  return [
    ...exclude(saved, draft, false),
    ...attach('detach', saved, draft),
    ...changedOptions(saved, draft),
    ...changedFields(saved, draft),
    ...draft.options
      .filter(({ id }) => id === null)
      .map(({ productId, role, sortOrder }) => ({ op: 'createOption', groupId, productId, role, sortOrder }) as const),
    ...attach('attach', draft, saved),
    ...exclude(draft, saved, true),
  ];
}

function changedOptions(saved: ModifierGroupDraft, draft: ModifierGroupDraft): ModifierStep[] {
  const roles = new Map(saved.options.map(({ id, role }) => [id, role]));
  const kept = new Set(draft.options.map(({ id }) => id));
  return [
    ...saved.options.flatMap(({ id }) => (id === null || kept.has(id) ? [] : [{ op: 'deleteOption', id } as const])),
    ...draft.options.flatMap(({ id, role }) =>
      id === null || roles.get(id) === role ? [] : [{ op: 'updateOption', id, role } as const],
    ),
  ];
}

function changedFields(saved: ModifierGroupDraft, draft: ModifierGroupDraft): ModifierStep[] {
  const before = fieldsOf(saved);
  const changed = Object.entries(fieldsOf(draft)).filter(
    ([field, value]) => value !== before[field as keyof GroupFields],
  );
  return changed.length === 0 ? [] : [{ op: 'updateGroup', id: saved.id, ...Object.fromEntries(changed) }];
}
