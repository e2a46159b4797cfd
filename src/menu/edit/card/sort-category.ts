import type { SalesChannel } from '../../../api/schema-enums';
import { sortProductIds, type ProductSortKey } from '../../../domain/catalogue/product-order';
import type { PosChannel } from '../../../store/catalogue/kinds';
import type { LocalDb } from '../../../store/local-db';
import { saveProductOrder } from '../mode/save-order';
import { sortableOfProducts } from '../rules/product-sorting';
import { sectionsOf } from '../rules/sections';

/** Sorts what stands under the category's name, each section by itself. */
export async function sortCategory(
  db: LocalDb,
  { locationId, channel, categoryId }: { locationId: string; channel: SalesChannel; categoryId: string },
  key: ProductSortKey,
): Promise<void> {
  for (const { categoryId: id, products } of sectionsOf(db, locationId, channel as PosChannel, categoryId)) {
    const wanted = sortProductIds(sortableOfProducts(products), key);
    if (wanted.length > 1) await saveProductOrder({ locationId, categoryId: id }, wanted);
  }
}
