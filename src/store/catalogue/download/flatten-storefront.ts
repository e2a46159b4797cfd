import { leftOutName } from '../../../domain/catalogue/left-out';
import type {
  ServerChannelMenu,
  ServerModifierGroup,
  ServerProduct,
  ServerSubCategory,
} from '../../../api/operations/menu/channel-menu';
import { atOnce, type Pausable } from '../pauses';
import type { CatalogCategory, CatalogMenu, CatalogModifierGroup, CatalogProduct } from '../records';
import type { MenuMeta } from './menu-meta';

type CategoryDraft = Omit<CatalogCategory, 'menuIds' | 'productIds'> & {
  menuIds: Set<string>;
  productIds: Set<string>;
};

interface Storefront {
  menus: CatalogMenu[];
  categories: CatalogCategory[];
  products: CatalogProduct[];
}

type MenuTrees = Pick<ServerChannelMenu, 'menus'>;

/**
 * The menu trees as three lists. A category or product that stands in several places comes once, as it is at the first,
 * and remembers them all.
 */
export const flattenStorefront = (menu: MenuTrees, meta: MenuMeta | null): Storefront =>
  atOnce(flatteningStorefront(menu, meta));

export function* flatteningStorefront({ menus }: MenuTrees, meta: MenuMeta | null): Pausable<Storefront> {
  const colors = new Map(meta?.categories.map(({ id, color }) => [id, color]));
  const positions = new Map(
    meta?.categoryProducts.map(({ categoryId, productId, position }) => [`${categoryId}:${productId}`, position]),
  );
  const productMeta = new Map(meta?.products.map((product) => [product.id, product]));
  const categories = new Map<string, CategoryDraft>();
  const products = new Map<string, CatalogProduct>();

  const visit = (category: ServerSubCategory, menuId: string, parentCategoryId: string | null, position: number) => {
    const { id, name, slug } = category;
    let draft = categories.get(id);
    if (!draft) {
      const color = colors.get(id) ?? null;
      draft = { id, name, slug, menuIds: new Set(), parentCategoryId, position, color, productIds: new Set() };
      categories.set(id, draft);
    }
    draft.menuIds.add(menuId);
    for (const [index, product] of category.products.entries()) {
      draft.productIds.add(product.id);
      let known = products.get(product.id);
      if (!known) products.set(product.id, (known = toCatalogProduct(product, productMeta.get(product.id))));
      known.placements.push({ categoryId: id, position: positions.get(`${id}:${product.id}`) ?? index });
    }
  };

  for (const menu of menus) {
    for (const [index, category] of menu.categories.entries()) {
      visit(category, menu.id, null, index);
      for (const [subIndex, subCategory] of category.subCategories.entries()) {
        visit(subCategory, menu.id, category.id, subIndex);
      }
      yield;
    }
  }
  return {
    menus: menus.map(({ id, name, slug }, position) => ({ id, name, slug, position })),
    categories: Array.from(categories.values(), (draft) => ({
      ...draft,
      menuIds: [...draft.menuIds],
      productIds: [...draft.productIds],
    })),
    products: [...products.values()],
  };
}

const toCatalogProduct = (product: ServerProduct, meta: MenuMeta['products'][number] | undefined): CatalogProduct => ({
  id: product.id,
  name: product.name,
  internalName: meta?.internalName ?? null,
  slug: product.slug,
  plu: product.plu,
  type: product.type,
  priceCents: product.price?.priceCents ?? null,
  vatRatePercent: product.price?.vatRate ?? null,
  askPrice: product.askPrice && { vatRatePercent: product.askPrice.vatRate },
  askName: meta?.askName ?? false,
  color: meta?.color ?? null,
  placements: [],
  modifierGroups: product.modifierGroups.map(toCatalogModifierGroup),
});

const toCatalogModifierGroup = ({ options, ...group }: ServerModifierGroup): CatalogModifierGroup => ({
  ...group,
  options: options.map(({ id, productId, name, price, role }) => ({
    id,
    productId,
    name: role === 'remove' ? leftOutName(name) : name,
    priceCents: price.priceCents,
    vatRatePercent: price.vatRate,
    role,
  })),
});
