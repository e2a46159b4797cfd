import type { CatalogCategory, CatalogProduct } from '../store/catalogue/records';
import type { CategoryNode } from './category-tree';
import { productCell, type ProductCell } from './product-cell';

/** A line of the menu: the name of a sub-category, or as many products as stand side by side. */
export type MenuRow =
  | { kind: 'title'; key: string; title: string }
  | { kind: 'products'; key: string; cells: ProductCell[] };

/** What stands under a category: its own products, then each sub-category under its name. */
export function menuRows(
  { category, children }: CategoryNode,
  columns: number,
  productsOf: (category: CatalogCategory) => readonly CatalogProduct[],
  onPick: (productId: string) => void,
): MenuRow[] {
  const perRow = Math.max(1, Math.floor(columns));
  const rowsOf = (section: CatalogCategory): MenuRow[] => {
    const cells = productsOf(section).map((product) => productCell(product, onPick));
    return Array.from({ length: Math.ceil(cells.length / perRow) }, (_, row) => ({
      kind: 'products',
      key: `${section.id}:${row}`,
      cells: cells.slice(row * perRow, (row + 1) * perRow),
    }));
  };
  const titled = children.flatMap((child) => [
    { kind: 'title' as const, key: child.id, title: child.name },
    ...rowsOf(child),
  ]);
  return [...rowsOf(category), ...titled];
}
