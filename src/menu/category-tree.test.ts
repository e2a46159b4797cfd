import { expect, it } from 'vitest';
import type { CatalogCategory, CatalogProduct } from '../store/catalogue/records';
import { buildCategoryTree, shownCategoryTree, type CategoryNode } from './category-tree';
import { menuRows } from './menu-rows';

const category = (id: string, given: Partial<CatalogCategory> = {}): CatalogCategory => ({
  id,
  name: id,
  slug: id,
  menuIds: ['dinner'],
  parentCategoryId: null,
  position: 0,
  color: null,
  productIds: [],
  ...given,
});
const read = (tree: readonly CategoryNode[]) =>
  tree.map(({ category: { id }, children }) => [id, ...children.map((child) => child.id)].join(' > '));

it('sorts a menu, and shows sellers only what holds something', () => {
  const positions: Record<string, number> = { lunch: 0, dinner: 1 };
  const tree = buildCategoryTree(
    [
      category('lost', { parentCategoryId: 'elsewhere', productIds: ['p'] }),
      category('pasta', { position: 2 }),
      category('wines', { position: 1 }),
      category('reds', { parentCategoryId: 'wines', position: 2, productIds: ['p'] }),
      category('whites', { parentCategoryId: 'wines', position: 1 }),
      category('soups', { position: 9, menuIds: ['dinner', 'lunch'], productIds: ['p'] }),
      category('no menu', { menuIds: [], productIds: ['p'] }),
    ],
    (menuId) => positions[menuId]!,
  );
  expect(read(tree)).toEqual(['soups', 'wines > whites > reds', 'pasta', 'no menu', 'lost']);
  expect(read(shownCategoryTree(tree, false))).toEqual(['soups', 'wines > reds', 'no menu', 'lost']);
  expect(shownCategoryTree(tree, true)).toBe(tree);
});

it('puts the products side by side, and those of a sub-category under its name', () => {
  const products = (count: number) =>
    Array.from({ length: count }, () => ({ modifierGroups: [] }) as unknown as CatalogProduct);
  const counts: Record<string, number> = { wines: 5, reds: 1 };
  const node = { category: category('wines'), children: [category('reds')] };
  const rows = menuRows(
    node,
    4,
    'dine_in',
    ({ id }) => products(counts[id]!),
    () => {},
    () => {},
  );
  expect(rows.map((row) => (row.kind === 'title' ? row.title : row.cells.length))).toEqual([4, 1, 'reds', 1]);
});
