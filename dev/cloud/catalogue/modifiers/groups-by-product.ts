/*
 * Works out which modifier groups apply to which dish by expanding each group's targets into
 * product ids. The whole map is built up front and the returned function only looks things up, so
 * it shows the state as it was when built.
 */
import type { CloudState } from '../../state';
import type { ModifierGroupRecord, ModifierTargetRecord } from '../records';

/** A category brings along what stands in its sections. */
function productsAt({ categories }: CloudState, { scope, targetId }: ModifierTargetRecord): readonly string[] {
  if (scope === 'product') return [targetId];
  const found =
    scope === 'menu'
      ? [...categories].filter(({ menuIds }) => menuIds.includes(targetId))
      : [...categories].filter(({ id, parentCategoryId }) => id === targetId || parentCategoryId === targetId);
  return found.flatMap(({ productIds }) => productIds);
}

/** What may be chosen with each dish, in the order of the groups. */
export function modifierGroupsByProduct(
  state: CloudState,
  businessId: string,
): (productId: string) => readonly ModifierGroupRecord[] {
  const groupsOf = new Map<string, ModifierGroupRecord[]>();
  const groups = state.modifierGroups.where('businessId', businessId).toSorted((a, b) => a.sortOrder - b.sortOrder);
  for (const group of groups) {
    const reached = (kind: ModifierTargetRecord['kind']) =>
      new Set(group.targets.filter((target) => target.kind === kind).flatMap((target) => productsAt(state, target)));
    // Exclusion wins wherever it stands among the targets: a group attached to a category holding
    // a and b, with b excluded, reaches a alone. The sets also keep a group from being listed
    // twice for a dish that two targets reach.
    for (const productId of reached('attach').difference(reached('exclude'))) {
      const known = groupsOf.get(productId);
      if (known) known.push(group);
      else groupsOf.set(productId, [group]);
    }
  }
  return (productId) => groupsOf.get(productId) ?? [];
}
