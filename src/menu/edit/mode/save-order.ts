import {
  PosCategoryProductLinksDocument,
  PosMenuCategoryLinksDocument,
  PosReorderCategoryProductsDocument,
  PosReorderMenuCategoriesDocument,
} from '../../../api/operations/menu/menu-edit';
import { editGraphql } from '../access/edit-signer';
import { linkOrder, mergeReorder } from '../rules/link-order';

/** Each starts from the cloud's own order: somebody else may have added to it. */
export async function saveProductOrder(
  { locationId, categoryId }: { locationId: string; categoryId: string },
  wanted: readonly string[],
): Promise<void> {
  const { categoryProducts } = await editGraphql(PosCategoryProductLinksDocument, { locationId });
  const current = linkOrder(
    categoryProducts,
    (link) => link.categoryId === categoryId,
    ({ position }) => position,
    ({ productId }) => productId,
  );
  const input = { categoryId, locationId, productIds: mergeReorder(current, wanted) };
  await editGraphql(PosReorderCategoryProductsDocument, { input });
}

export async function saveCategoryOrder(
  { locationId, menuId }: { locationId: string; menuId: string },
  wanted: readonly string[],
): Promise<void> {
  const { menuCategories } = await editGraphql(PosMenuCategoryLinksDocument, { locationId });
  const current = linkOrder(
    menuCategories,
    (link) => link.menuId === menuId,
    ({ sortOrder }) => sortOrder,
    ({ categoryId }) => categoryId,
  );
  const input = { menuId, locationId, categoryIds: mergeReorder(current, wanted) };
  await editGraphql(PosReorderMenuCategoriesDocument, { input });
}
