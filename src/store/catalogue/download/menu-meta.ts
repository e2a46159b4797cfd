import type { MenuMetaAnswer } from '../../../api/operations/menu/catalogue';
import { compareText } from '../../../domain/text-order';
import type { LocalDb } from '../../local-db';
import { readCatalog } from '../catalogue-store';
import { catalogKindFor, type PosChannel } from '../kinds';
import type { CatalogCourseMarker } from '../records';

/** What a menu answer leaves out of its categories and products. */
export interface MenuMeta {
  categories: readonly Pick<MenuMetaAnswer['categories'][number], 'id' | 'color'>[];
  categoryProducts: MenuMetaAnswer['categoryProducts'];
  products: readonly Pick<MenuMetaAnswer['products'][number], 'id' | 'internalName' | 'askName' | 'color'>[];
}

/** The same as the last download left it: a query that fails must not take the kitchen's names away. */
export function storedMenuMeta(db: LocalDb, locationId: string, channel: PosChannel): MenuMeta {
  const products = readCatalog(db, catalogKindFor('product', channel), locationId);
  return {
    categories: readCatalog(db, catalogKindFor('category', channel), locationId),
    categoryProducts: products.flatMap(({ id, placements }) =>
      placements.map((placement) => ({ ...placement, productId: id })),
    ),
    products,
  };
}

/** The markers on sale, each at the earliest place that any menu gives it. */
export function courseMarkersFromMeta(
  meta: Pick<MenuMetaAnswer, 'products' | 'menuProducts'> | null,
): CatalogCourseMarker[] {
  if (!meta) return [];
  const positions = new Map<string, number>();
  for (const { productId, position } of meta.menuProducts) {
    positions.set(productId, Math.min(position, positions.get(productId) ?? position));
  }
  return meta.products
    .filter(({ id, type, status }) => type === 'course_marker' && status === 'active' && positions.has(id))
    .map(({ id, name }) => ({ id, name, position: positions.get(id)! }))
    .sort((a, b) => a.position - b.position || compareText(a.id, b.id));
}
