import type { PosChannel } from '../../../store/catalogue/kinds';
import { readCategories } from '../../../store/catalogue/readers/menus';
import { readProductsOfCategory } from '../../../store/catalogue/readers/products';
import type { CatalogProduct } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';

interface Section {
  categoryId: string;
  products: readonly CatalogProduct[];
}

/** A category and those under it, which the menu shows as one. */
export function sectionsOf(db: LocalDb, locationId: string, channel: PosChannel, categoryId: string): Section[] {
  const under = readCategories(db, locationId, channel).filter((category) => category.parentCategoryId === categoryId);
  return [categoryId, ...under.map(({ id }) => id)].map((id) => ({
    categoryId: id,
    products: readProductsOfCategory(db, locationId, id, channel),
  }));
}
