import type { SalesChannel } from '../api/schema-enums';
import type { CatalogCategory, CatalogProduct } from '../store/catalogue/records';
import type { CategoryNode } from './category-tree';
import { productCell, type ProductCell } from './tiles/product-cell';

/** A line of the menu: the name of a sub-category, or as many products as stand side by side. */
export type MenuRow = { kind: 'title'; title: string } | { kind: 'products'; cells: ProductCell[] };

/** What stands under a category: its own products, then each sub-category under its name. */
export function menuRows(
  { category, children }: CategoryNode,
  columns: number,
  channel: SalesChannel,
  productsOf: (category: CatalogCategory) => readonly CatalogProduct[],
  onPick: (productId: string) => void,
  onHold: (product: CatalogProduct, section: CatalogCategory) => void,
): MenuRow[] {
  const rowsOf = (section: CatalogCategory): MenuRow[] => {
    const cells = productsOf(section).map((product) =>
      productCell(product, channel, onPick, () => onHold(product, section)),
    );
    return Array.from({ length: Math.ceil(cells.length / columns) }, (_, row) => ({
      kind: 'products',
      cells: cells.slice(row * columns, (row + 1) * columns),
    }));
  };
  const titled = children.flatMap((child) => [{ kind: 'title' as const, title: child.name }, ...rowsOf(child)]);
  return [...rowsOf(category), ...titled];
}
