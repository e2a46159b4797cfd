import type { CatalogProduct } from '../../store/catalogue/records';

export const SEARCH_ROW_CAP = 30;

type NamedProduct = Pick<CatalogProduct, 'name' | 'internalName'>;

export interface ProductSearchResult<Product> {
  rows: readonly Product[];
  /** How many more there are. */
  truncatedCount: number;
}

/** The products that carry the text in one of their names. */
export function filterProductsByQuery<Product extends NamedProduct>(
  products: readonly Product[],
  query: string,
): ProductSearchResult<Product> {
  const text = query.trim().toLowerCase();
  if (text === '') return { rows: [], truncatedCount: 0 };
  const holdsText = (name: string | null) => name !== null && name.toLowerCase().includes(text);
  const found = products.filter(({ name, internalName }) => holdsText(name) || holdsText(internalName));
  return { rows: found.slice(0, SEARCH_ROW_CAP), truncatedCount: Math.max(0, found.length - SEARCH_ROW_CAP) };
}
