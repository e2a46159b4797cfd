/*
 * Builds the menu tree of one channel: menus, their top categories, the sub-categories below and
 * the products in each. Categories are sorted once at the start and then only filtered, so each
 * level inherits that order, while products follow the category's own list. Nothing is stored; the
 * tree is made afresh from the state at each call.
 */
import type { SalesChannel } from '../../../src/api/schema-enums';
import type { CloudState } from '../state';
import { modifierGroupsByProduct } from './modifiers/groups-by-product';
import type { CategoryRecord, MenuRecord, ProductRecord } from './records';

const bySortOrder = (a: { sortOrder: number }, b: { sortOrder: number }) => a.sortOrder - b.sortOrder;

/** What a business sells on a channel, as the tree that the till's menus are made of. */
export function channelMenu(state: CloudState, businessId: string, channel: SalesChannel, includeEmpty: boolean) {
  const categories = state.categories.where('businessId', businessId).toSorted(bySortOrder);
  const modifierGroupsOf = modifierGroupsByProduct(state, businessId);
  const productView = (product: ProductRecord) => ({
    ...product,
    price: product.prices[channel] ?? null,
    modifierGroups: modifierGroupsOf(product.id),
  });

  // Every id listed in a category must have a product record, or the filter would fail on
  // undefined. Inactive dishes are dropped, but one without a price on this channel stays, with a
  // null price.
  const productsOf = ({ productIds }: CategoryRecord) =>
    productIds
      .map((id) => state.products.get(id)!)
      .filter(({ status }) => status === 'active')
      .map(productView);

  // Sub-categories are chosen by parent alone, whatever their own `menuIds` say.
  const subCategoriesOf = (parent: CategoryRecord) =>
    categories
      .filter(({ parentCategoryId }) => parentCategoryId === parent.id)
      .map((category) => ({ ...category, products: productsOf(category) }))
      .filter(({ products }) => includeEmpty || products.length > 0);

  // A parent without dishes of its own is still kept when a sub-category has some: 0 products and
  // 1 sub-category make 1.
  const categoriesOf = (menu: MenuRecord) =>
    categories
      .filter(
        (category) => category.parentCategoryId === null && !category.isDraft && category.menuIds.includes(menu.id),
      )
      .map((category) => ({ ...category, products: productsOf(category), subCategories: subCategoriesOf(category) }))
      .filter(({ products, subCategories }) => includeEmpty || products.length + subCategories.length > 0);

  return {
    channel,
    cover: coverOf(state, businessId, channel),
    menus: state.menus
      .where('businessId', businessId)
      .filter(({ channels }) => channels.includes(channel))
      .toSorted(bySortOrder)
      .map((menu) => ({ ...menu, categories: categoriesOf(menu) })),
  };
}

/** The cover charge, where the channel has one. */
export function coverOf(state: CloudState, businessId: string, channel: SalesChannel) {
  // A cover counts only if it is priced on this channel, which is why its price can be read below
  // without a null check. If several match, the first one found wins.
  const cover = state.products
    .where('businessId', businessId)
    .find(({ type, status, prices }) => type === 'cover' && status === 'active' && prices[channel]);
  return cover ? { id: cover.id, name: cover.name, price: cover.prices[channel]! } : null;
}
