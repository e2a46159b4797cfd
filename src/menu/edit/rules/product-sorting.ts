import type { ProductSortKey, SortableProduct } from '../../../domain/catalogue/product-order';
import type { CatalogProduct } from '../../../store/catalogue/records';
import { productPick } from '../../product-pick';
import { tileLabel } from '../../tiles/product-cell';

export const PRODUCT_SORT_OPTIONS: readonly { key: ProductSortKey; label: string }[] = [
  { key: 'name-asc', label: 'Nome A→Z' },
  { key: 'name-desc', label: 'Nome Z→A' },
  { key: 'price-asc', label: 'Prezzo crescente' },
  { key: 'price-desc', label: 'Prezzo decrescente' },
];

/** By what stands on their tiles. */
export const sortableOfProducts = (products: readonly CatalogProduct[]): SortableProduct[] =>
  products.map((product) => {
    const pick = productPick(product);
    const priceCents = pick.kind === 'add' || pick.kind === 'askName' ? pick.unitPriceCents : null;
    return { id: product.id, name: tileLabel(product), priceCents };
  });
