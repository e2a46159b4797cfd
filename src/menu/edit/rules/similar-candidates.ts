import type { OnlinePrice, OnlineProduct } from '../../../api/operations/menu/menu-edit';
import { similarityKey, type ProductSimilarityKey } from '../../../domain/catalogue/similar-products';
import type { CatalogProduct } from '../../../store/catalogue/records';

/** Every product of the cloud, with what it is compared by. */
export function similarityCandidatesOf(
  products: readonly OnlineProduct[],
  prices: readonly OnlinePrice[],
  priceListId: string | null,
): { item: OnlineProduct; key: ProductSimilarityKey }[] {
  const priceOf = new Map<string, number>();
  for (const { productId, priceCents, ...price } of prices) {
    if (price.priceListId === priceListId && priceCents !== null) priceOf.set(productId, priceCents);
  }
  return products.map((product) => {
    const priceCents = priceOf.get(product.id);
    const pricesCents = priceCents === undefined ? [] : [priceCents];
    return { item: product, key: similarityKey({ ...product, pricesCents }) };
  });
}

/** A product that this till doesn't sell yet, as if it did. */
export function catalogProductFromOnline(
  { id, name, internalName, slug, plu, type, askName, color }: OnlineProduct,
  price: Pick<OnlinePrice, 'priceCents' | 'vatRate'> | null,
): CatalogProduct {
  const priceCents = price?.priceCents ?? null;
  return {
    id,
    name,
    internalName,
    slug,
    plu,
    type,
    askName,
    color,
    priceCents,
    vatRatePercent: price && priceCents !== null ? price.vatRate : null,
    askPrice: price && priceCents === null ? { vatRatePercent: price.vatRate } : null,
    placements: [],
    modifierGroups: [],
  };
}
