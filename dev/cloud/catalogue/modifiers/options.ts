/*
 * Edits the options inside modifier groups. An option points to a product but keeps its own copy
 * of the name and price, taken when it is created and again when it is updated. Options have no
 * store of their own: an edit finds the group that holds the option, builds a new list and puts
 * the whole group back, so the group's other fields pass through unchanged.
 */
import type { ModifierOptionRole } from '../../../../src/api/schema-enums';
import { businessOf, type AtLocation } from '../../at-location';
import type { CloudModule } from '../../cloud-module';
import type { CloudContext } from '../../context';
import { badRequest, ownRecord } from '../edit/business-records';
import type { ModifierGroupRecord, ModifierOptionRecord, ProductRecord } from '../records';
import { groupOf, MAY_EDIT } from './groups';

interface Input<Fields> {
  input: AtLocation & Fields;
}

interface NewOption {
  modifierGroupId: string;
  productId: string;
  sortOrder: number;
  role?: ModifierOptionRole | null;
}

/**
 * A null role fits either kind of group; only a set role needs a group that is not standard.
 */
function checkRole({ kind }: ModifierGroupRecord, role: ModifierOptionRole | null): void {
  if (role && kind === 'standard') throw badRequest('role_needs_ingredient_group');
}

/** What the kitchen reads and the guest pays: whoever leaves something out pays nothing for it. */
function offered({ name, prices }: ProductRecord, role: ModifierOptionRole | null) {
  // The dine-in price comes first, then whichever other price the product has, and zero at 10% VAT
  // if it has none.
  const price = prices.dine_in ?? Object.values(prices)[0] ?? { priceCents: 0, vatRate: 10 };
  if (role !== 'remove') return { name, role, price };
  // Only the first letter is lowered: Mozzarella becomes Senza mozzarella. The VAT rate is kept
  // while the gross price drops to 0.
  const without = `Senza ${name.charAt(0).toLowerCase()}${name.slice(1)}`;
  return { name: without, role, price: { ...price, priceCents: 0 } };
}

/** The group that holds the option, and the option. */
function found(context: CloudContext, input: AtLocation & { id: string }) {
  // The search covers the caller's groups only, so an option of another business counts as not
  // found. What comes back is the very object in the group's list, which lets callers pick it out
  // by identity.
  for (const group of context.state.modifierGroups.where('businessId', businessOf(context, input))) {
    const option = group.options.find(({ id }) => id === input.id);
    if (option) return { group, option };
  }
  throw badRequest(`modifier_option not found: ${input.id}`);
}

/**
 * Sorting on every write keeps the stored options in order, so readers need not sort them.
 */
function putOptions({ state }: CloudContext, group: ModifierGroupRecord, options: readonly ModifierOptionRecord[]) {
  state.modifierGroups.put({ ...group, options: options.toSorted((a, b) => a.sortOrder - b.sortOrder) });
}

export const optionEdits: CloudModule['Mutation'] = {
  createModifierOption: {
    needs: MAY_EDIT,
    resolve({ input }: Input<NewOption>, context) {
      const { productId, sortOrder, role = null } = input;
      const group = groupOf(context, input, input.modifierGroupId);
      const product = ownRecord(context, input, context.state.products, productId);
      checkRole(group, role);
      // The role is part of the match: one product may stand in a group both plain and as
      // something to remove, but not twice with the same role.
      if (group.options.some((option) => option.productId === productId && option.role === role)) {
        throw badRequest(`modifier_option exists: ${productId}`);
      }
      const option = { id: context.clock.newId(), productId, sortOrder, ...offered(product, role) };
      putOptions(context, group, [...group.options, option]);
      return option;
    },
  },
  updateModifierOption: {
    needs: MAY_EDIT,
    resolve({ input }: Input<{ id: string; role?: ModifierOptionRole | null }>, context) {
      const { group, option } = found(context, input);
      // A role left out keeps the present one, while null takes it away.
      const { role = option.role } = input;
      checkRole(group, role);
      // Name and price are read from the product again, so even an update that leaves the role
      // alone picks up a changed name or price.
      const changed = { ...option, ...offered(context.state.products.get(option.productId)!, role) };
      putOptions(
        context,
        group,
        group.options.map((other) => (other === option ? changed : other)),
      );
      return option;
    },
  },
  deleteModifierOption: {
    needs: MAY_EDIT,
    resolve({ input }: Input<{ id: string }>, context) {
      const { group, option } = found(context, input);
      putOptions(
        context,
        group,
        group.options.filter((other) => other !== option),
      );
      return option;
    },
  },
};
