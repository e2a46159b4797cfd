import type { SimilarProductsSource } from '../../../api/operations/menu/menu-edit';
import { canLinkToCategory } from '../../../domain/catalogue/category-links';
import { findSimilarProducts } from '../../../domain/catalogue/similar-products';
import { similarityCandidatesOf } from '../rules/similar-candidates';
import type { SimilarProduct } from './fields/similar-products';
import { savedShortName, typedPrice, type ItemFields } from './item-fields';

const SHOWN = 4;

export const isInCategory = (source: SimilarProductsSource, categoryId: string, productId: string): boolean =>
  source.categoryProducts.some((link) => link.categoryId === categoryId && link.productId === productId);

/** Prepared once for a catalogue, and asked at every letter. */
export function similarFinder(source: SimilarProductsSource, priceListId: string | null) {
  const candidates = similarityCandidatesOf(source.products, source.productPrices, priceListId);
  return (fields: ItemFields, categoryId: string, mayPlace: boolean): SimilarProduct[] => {
    const typed = {
      name: fields.name,
      internalName: savedShortName(fields),
      priceCents: typedPrice(fields)?.cents ?? null,
    };
    return findSimilarProducts(typed, candidates)
      .slice(0, SHOWN)
      .map(({ item }) => ({
        product: item,
        price:
          source.productPrices.find((price) => price.productId === item.id && price.priceListId === priceListId) ??
          null,
        canJoin: mayPlace && canLinkToCategory(item) && !isInCategory(source, categoryId, item.id),
      }));
  };
}
