import { compareText } from '../../../domain/text-order';
import type { LocalDb } from '../../local-db';
import { catalogueRead } from '../catalogue-memo';
import { readCatalogAs } from '../catalogue-store';
import { catalogKindFor, TILL_CHANNEL, type PosChannel } from '../kinds';
import type { CatalogProduct } from '../records';

export const readProducts = (
  db: LocalDb,
  locationId: string,
  channel: PosChannel = TILL_CHANNEL,
): readonly CatalogProduct[] =>
  readCatalogAs(db, catalogKindFor('product', channel), locationId, 'products', (products) =>
    products.map((product) => ({
      ...product,
      internalName: product.internalName ?? null,
      askPrice: product.askPrice ?? null,
      askName: product.askName === true,
    })),
  );

export const readProductsOfCategory = (
  db: LocalDb,
  locationId: string,
  categoryId: string,
  channel: PosChannel = TILL_CHANNEL,
): readonly CatalogProduct[] =>
  catalogueRead(db, catalogKindFor('product', channel), locationId, `products of ${categoryId}`, () =>
    productsOfCategory(readProducts(db, locationId, channel), categoryId),
  );

/** The products that the category lists, in its order; one listed twice stands where it comes first. */
export function productsOfCategory(products: readonly CatalogProduct[], categoryId: string): CatalogProduct[] {
  const placed: { product: CatalogProduct; position: number }[] = [];
  for (const product of products) {
    const placement = product.placements.find((candidate) => candidate.categoryId === categoryId);
    if (placement) placed.push({ product, position: placement.position });
  }
  placed.sort((a, b) => a.position - b.position || compareText(a.product.id, b.product.id));
  return placed.map(({ product }) => product);
}
