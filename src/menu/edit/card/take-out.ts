import {
  PosRemoveMenuCategoryDocument,
  PosRemoveProductFromCategoryDocument,
} from '../../../api/operations/menu/menu-edit';
import type { EditCapabilities } from '../access/edit-capabilities';
import { editGraphql } from '../access/edit-signer';
import type { MenuItemTarget } from '../access/edit-target';

export interface Removal {
  title: string;
  message: string;
  /** When somebody else was quicker. */
  alreadyGone: string;
  send(locationId: string): Promise<unknown>;
}

/** How a product leaves its category, and a category its menu; null for what can't be taken out here. */
export function removalOf(target: MenuItemTarget, capabilities: EditCapabilities): Removal | null {
  if (target.kind === 'product-edit' && target.linkedHere !== false && capabilities.removeProduct) {
    const { product, categoryId, categoryName } = target;
    return {
      title: `Togli da ${categoryName}`,
      message: `«${product.name}» esce da «${categoryName}». Il prodotto resta nel catalogo e nelle altre categorie.`,
      alreadyGone: `«${product.name}» era già fuori da «${categoryName}».`,
      send: (locationId) =>
        editGraphql(PosRemoveProductFromCategoryDocument, { input: { categoryId, locationId, productId: product.id } }),
    };
  }
  if (target.kind === 'category-edit' && capabilities.removeCategory) {
    const { category, menuId, menuName } = target;
    return {
      title: 'Togli dal menu',
      message: `«${category.name}» esce dal menu «${menuName}». La categoria e i suoi prodotti restano nel catalogo.`,
      alreadyGone: `«${category.name}» era già fuori dal menu «${menuName}».`,
      send: (locationId) =>
        editGraphql(PosRemoveMenuCategoryDocument, { input: { categoryId: category.id, locationId, menuId } }),
    };
  }
  return null;
}
