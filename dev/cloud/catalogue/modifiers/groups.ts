/*
 * Creates, changes and deletes modifier groups and decides where they apply. Options and targets
 * are stored inside the group record, so each change to a target writes the whole group again.
 * Apart from deletion, every edit here ends in `put`, which checks the finished group and not just
 * the change; a rule therefore holds whichever edit would break it.
 */
import { businessOf, type AtLocation } from '../../at-location';
import type { CloudModule } from '../../cloud-module';
import type { CloudContext } from '../../context';
import { badRequest, ownRecord, requiredName } from '../edit/business-records';
import type { ModifierGroupRecord, ModifierTargetRecord } from '../records';

interface Input<Fields> {
  input: AtLocation & Fields;
}

type Place = Omit<ModifierTargetRecord, 'kind'>;
type Fields = Pick<ModifierGroupRecord, 'kind' | 'maxSelect' | 'minSelect' | 'name' | 'pricingMode'>;

export const MAY_EDIT = ['menu.quickEdit', 'menu.write'] as const;

export const groupOf = (context: CloudContext, at: AtLocation, id: string): ModifierGroupRecord =>
  ownRecord(context, at, context.state.modifierGroups, id);

/** Puts the group as it shall be, unless no dish could be sold with it. */
function put({ state }: CloudContext, group: ModifierGroupRecord): ModifierGroupRecord {
  // The checks see the merged group: changing only `maxSelect` is measured against the stored
  // `minSelect`, and turning a group to standard is refused while one of its options still has a
  // role.
  const { kind, minSelect, maxSelect, options, pricingMode, targets } = group;
  // A null `maxSelect` sets no upper limit. A range of 0 to 1 passes, 2 to 1 is refused, and so is
  // 0 to 0, as a maximum must be at least 1.
  if (minSelect < 0 || (maxSelect !== null && (maxSelect < 1 || maxSelect < minSelect))) {
    throw badRequest('invalid_select_range');
  }
  // This looks at every target, exclusions included, so a replacing group can be placed on single
  // products only.
  if (pricingMode === 'replace' && targets.some(({ scope }) => scope !== 'product')) {
    throw badRequest('replace_scope_product_only');
  }
  if (kind === 'standard' && options.some(({ role }) => role)) throw badRequest('role_needs_ingredient_group');
  return state.modifierGroups.put({ ...group, name: requiredName(group.name) });
}

/**
 * Looks the target up in the store that its scope names and requires the caller's business.
 * Callers may hand in their whole input: only scope and targetId come back, so no other field ends
 * up in the stored target.
 */
function checkedPlace(context: CloudContext, at: AtLocation, { scope, targetId }: Place): Place {
  const records = { product: 'products', category: 'categories', menu: 'menus' } as const;
  const businessId = context.state[records[scope]].get(targetId)?.businessId;
  if (businessId !== businessOf(context, at)) throw badRequest(`${scope} ${targetId} not found`);
  return { scope, targetId };
}

/**
 * The kind is part of the match, so the same product may be both attached and excluded, as two
 * separate targets.
 */
const isAt =
  ({ scope, targetId, kind }: ModifierTargetRecord) =>
  (target: ModifierTargetRecord) =>
    target.scope === scope && target.targetId === targetId && target.kind === kind;

/**
 * A target that is already there is refused, which keeps each combination of scope, id and kind
 * single within a group.
 */
function addTarget(context: CloudContext, group: ModifierGroupRecord, target: ModifierTargetRecord) {
  if (group.targets.some(isAt(target))) throw badRequest(`modifier_target exists: ${target.targetId}`);
  return put(context, { ...group, targets: [...group.targets, target] });
}

function removeTarget(context: CloudContext, group: ModifierGroupRecord, target: ModifierTargetRecord) {
  if (!group.targets.some(isAt(target))) throw badRequest(`modifier_target not found: ${target.targetId}`);
  const isThis = isAt(target);
  return put(context, { ...group, targets: group.targets.filter((other) => !isThis(other)) });
}

export const groupEdits: CloudModule['Mutation'] = {
  createModifierGroup: {
    needs: MAY_EDIT,
    resolve({ input }: Input<Fields & Place & { sortOrder: number }>, context) {
      // The location tells where the call comes from and is no part of the record, so it is taken
      // out before the rest is spread. Scope and targetId leave the fields too, as they become the
      // first target.
      const { locationId: _locationId, scope, targetId, maxSelect = null, ...fields } = input;
      return put(context, {
        ...fields,
        maxSelect,
        id: context.clock.newId(),
        businessId: businessOf(context, input),
        options: [],
        targets: [{ ...checkedPlace(context, input, { scope, targetId }), kind: 'attach' }],
      });
    },
  },
  updateModifierGroup: {
    needs: MAY_EDIT,
    resolve({ input }: Input<Partial<Fields> & { id: string }>, context) {
      const { locationId: _locationId, ...changes } = input;
      // Only the fields that were sent replace the stored ones; options and targets are carried
      // over from the group.
      return put(context, { ...groupOf(context, input, input.id), ...changes });
    },
  },
  deleteModifierGroup: {
    needs: MAY_EDIT,
    resolve({ input }: Input<{ id: string }>, context) {
      const { id } = groupOf(context, input, input.id);
      // Options and targets live inside the record and go with it.
      context.state.modifierGroups.delete(id);
      return { id };
    },
  },
  attachModifierGroup: {
    needs: MAY_EDIT,
    resolve({ input }: Input<Place & { modifierGroupId: string }>, context) {
      const group = groupOf(context, input, input.modifierGroupId);
      return addTarget(context, group, { ...checkedPlace(context, input, input), kind: 'attach' });
    },
  },
  detachModifierGroup: {
    needs: MAY_EDIT,
    resolve({ input }: Input<Place & { modifierGroupId: string }>, context) {
      const { modifierGroupId, scope, targetId } = input;
      // The place is not looked up here; it only has to match a target that the group holds.
      return removeTarget(context, groupOf(context, input, modifierGroupId), { scope, targetId, kind: 'attach' });
    },
  },
  setModifierGroupExcluded: {
    needs: MAY_EDIT,
    resolve({ input }: Input<{ modifierGroupId: string; productId: string; excluded: boolean }>, context) {
      const place = checkedPlace(context, input, { scope: 'product', targetId: input.productId });
      // Asking for the state that already holds is an error in both directions: excluding twice
      // finds the target present, and lifting an exclusion that was never set finds none.
      const change = input.excluded ? addTarget : removeTarget;
      return change(context, groupOf(context, input, input.modifierGroupId), { ...place, kind: 'exclude' });
    },
  },
};
