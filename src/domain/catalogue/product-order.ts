import { compareText } from '../text-order';
import { compareItalian } from './italian-order';

export const PRODUCT_SORT_KEYS = ['name-asc', 'name-desc', 'price-asc', 'price-desc'] as const;
export type ProductSortKey = (typeof PRODUCT_SORT_KEYS)[number];

export interface SortableProduct {
  id: string;
  name: string;
  /** Null without a fixed price. */
  priceCents: number | null;
}

type Compare = (a: SortableProduct, b: SortableProduct) => number;

const byName: Compare = (a, b) => compareItalian(a.name, b.name);
const byId: Compare = (a, b) => compareText(a.id, b.id);
const unpricedLast: Compare = (a, b) => Number(a.priceCents === null) - Number(b.priceCents === null);
const byPrice: Compare = (a, b) => (a.priceCents ?? 0) - (b.priceCents ?? 0);
const descending =
  (compare: Compare): Compare =>
  (a, b) =>
    compare(b, a);

/** What decides first, and then what decides between equals. */
const COMPARISONS: Record<ProductSortKey, readonly Compare[]> = {
  'name-asc': [byName, byId],
  'name-desc': [descending(byName), byId],
  'price-asc': [unpricedLast, byPrice, byName, byId],
  'price-desc': [unpricedLast, descending(byPrice), byName, byId],
};

export function sortProductIds(products: readonly SortableProduct[], key: ProductSortKey): string[] {
  const comparisons = COMPARISONS[key] ?? [];
  return [...products]
    .sort((a, b) => {
      for (const compare of comparisons) {
        const order = compare(a, b);
        if (order !== 0) return order;
      }
      return 0;
    })
    .map(({ id }) => id);
}
