/*
 * Edits categories and their places on the menus. A link between a menu and a category has no
 * record of its own: it is derived from the category's `menuIds` and its single `sortOrder`, and
 * every link edit rewrites the category. Each edit first fetches the category through the
 * ownership check, then puts a full copy with the changed fields, so a refused call leaves the
 * record as it was.
 */
import type { EntityStatus, SalesChannel } from '../../../../src/api/schema-enums';
import { businessOf, type AtLocation } from '../../at-location';
import type { CloudModule } from '../../cloud-module';
import type { CloudContext } from '../../context';
import type { CategoryRecord } from '../records';
import { badRequest, checkedColor, checkReordered, ownRecord, requiredName, type Input } from './business-records';

interface Link {
  menuId: string;
  categoryId: string;
}

export const categoryOf = (context: CloudContext, at: AtLocation, id: string) =>
  ownRecord(context, at, context.state.categories, id);

/**
 * The `sortOrder` is the category's own, so a category on two menus carries the same number on
 * both.
 */
const linkOf = (menuId: string, { id, sortOrder }: CategoryRecord) => ({ menuId, categoryId: id, sortOrder });

/** What stands at the top of the menus; a sub-category comes along with its parent. */
export const menuCategoryLinks = (context: CloudContext, at: AtLocation) =>
  context.state.categories
    .where('businessId', businessOf(context, at))
    .filter(({ parentCategoryId }) => parentCategoryId === null)
    .flatMap((category) => category.menuIds.map((menuId) => linkOf(menuId, category)));

export const categoryEdits: CloudModule['Mutation'] = {
  quickEditCategory: {
    needs: 'menu.quickEdit',
    resolve({ input }: Input<{ id: string; name: string; color?: string | null }>, context) {
      const category = categoryOf(context, input, input.id);
      // Left out or null, the colour stays as it is; this edit can replace a colour but not take
      // it away.
      const color = checkedColor(input.color) ?? category.color;
      return context.state.categories.put({ ...category, name: requiredName(input.name), color });
    },
  },
  createCategory: {
    needs: 'menu.write',
    resolve({ input }: Input<{ name: string; channels: SalesChannel[]; color?: string | null }>, context) {
      const id = context.clock.newId();
      if (input.channels.length === 0) throw badRequest('A category is sold on a channel');
      // A new category starts as a draft on no menu, so it takes both an active status and a menu
      // link before it shows up among the dishes sold.
      return context.state.categories.put({
        id,
        businessId: businessOf(context, input),
        menuIds: [],
        parentCategoryId: null,
        name: requiredName(input.name),
        slug: id,
        sortOrder: 0,
        color: checkedColor(input.color) ?? null,
        productIds: [],
        isDraft: true,
      });
    },
  },
  updateCategory: {
    needs: 'menu.write',
    resolve({ input }: Input<{ id: string; status: EntityStatus }>, context) {
      const category = categoryOf(context, input, input.id);
      // Any status but active turns the category back into a draft.
      return context.state.categories.put({ ...category, isDraft: input.status !== 'active' });
    },
  },
  setMenuCategory: {
    needs: 'menu.write',
    resolve({ input }: Input<Link & { sortOrder: number }>, context) {
      const { id } = ownRecord(context, input, context.state.menus, input.menuId);
      const category = categoryOf(context, input, input.categoryId);
      // The set keeps a menu from being listed twice, so linking again only changes the
      // `sortOrder`, and does so for the category's other menus too.
      const menuIds = [...new Set([...category.menuIds, id])];
      return linkOf(id, context.state.categories.put({ ...category, menuIds, sortOrder: input.sortOrder }));
    },
  },
  removeMenuCategory: {
    needs: 'menu.write',
    resolve({ input }: Input<Link>, context) {
      const category = categoryOf(context, input, input.categoryId);
      const menuIds = category.menuIds.filter((id) => id !== input.menuId);
      // An unchanged length means that the link was never there, which is refused rather than
      // passed over.
      if (menuIds.length === category.menuIds.length) {
        throw badRequest(`menu_category not found: ${input.menuId} ${input.categoryId}`);
      }
      context.state.categories.put({ ...category, menuIds });
      return linkOf(input.menuId, category);
    },
  },
  reorderMenuCategories: {
    needs: 'menu.write',
    resolve({ input }: Input<{ menuId: string; categoryIds: string[] }>, context) {
      const links = menuCategoryLinks(context, input).filter(({ menuId }) => menuId === input.menuId);
      checkReordered(
        links.map(({ categoryId }) => categoryId),
        input.categoryIds,
      );
      // The numbers already in use are dealt out again in rising order: if a, b and c hold 10, 30
      // and 20, the wanted order c, a, b gives c 10, a 20 and b 30. No new numbers come up, and
      // equal ones stay equal.
      const places = links.map(({ sortOrder }) => sortOrder).toSorted((a, b) => a - b);
      return input.categoryIds.map((id, index) => {
        // The id must exist, since `checkReordered` has matched the wanted ids against links made
        // from stored categories.
        const category = context.state.categories.get(id)!;
        return linkOf(input.menuId, context.state.categories.put({ ...category, sortOrder: places[index]! }));
      });
    },
  },
};
