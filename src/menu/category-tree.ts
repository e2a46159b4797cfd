import { compareText } from '../domain/text-order';
import type { CatalogCategory } from '../store/catalogue/records';

export interface CategoryNode {
  category: CatalogCategory;
  children: readonly CatalogCategory[];
}

/** The categories of a menu, each with its sub-categories. One that was cut off from its parent goes to the end. */
export function buildCategoryTree(
  categories: readonly CatalogCategory[],
  menuPositionOf: (menuId: string) => number,
): CategoryNode[] {
  const firstMenuOf = new Map(
    categories.map((category) => [
      category,
      Math.min(Number.MAX_SAFE_INTEGER, ...category.menuIds.map(menuPositionOf)),
    ]),
  );
  const sorted = [...categories].sort(
    (a, b) => firstMenuOf.get(a)! - firstMenuOf.get(b)! || a.position - b.position || compareText(a.id, b.id),
  );
  const childrenOf = (parentId: string | null) =>
    sorted.filter(({ parentCategoryId }) => parentCategoryId === parentId);
  const tree = childrenOf(null).map((category) => ({ category, children: childrenOf(category.id) }));

  const placed = new Set(tree.flatMap(({ category, children }) => [category, ...children]));
  const cutOff = categories.filter((category) => !placed.has(category));
  return [...tree, ...cutOff.map((category) => ({ category, children: [] }))];
}

const hasProducts = ({ productIds }: CatalogCategory) => productIds.length > 0;

/** Whoever sells sees only what holds something to sell. Whoever edits the menu fills the empty ones too. */
export function shownCategoryTree(tree: readonly CategoryNode[], editing: boolean): readonly CategoryNode[] {
  if (editing) return tree;
  return tree
    .map(({ category, children }) => ({ category, children: children.filter(hasProducts) }))
    .filter(({ category, children }) => hasProducts(category) || children.length > 0);
}
