import { expect, it } from 'vitest';
import type { ServerCategory, ServerProduct } from '../../../api/operations/menu/channel-menu';
import { flattenStorefront } from './flatten-storefront';
import { courseMarkersFromMeta } from './menu-meta';

const product = (id: string, name = id): ServerProduct => ({
  id,
  name,
  slug: id,
  plu: null,
  type: 'standard',
  price: null,
  askPrice: null,
  modifierGroups: [],
});
const category = (id: string, products: ServerProduct[], subCategories: ServerCategory[] = []): ServerCategory => ({
  id,
  name: id,
  slug: id,
  products,
  subCategories,
});
const menu = (id: string, ...categories: ServerCategory[]) => ({ id, name: id, slug: id, categories });

const MENUS = [
  menu('lunch', category('wines', [], [category('reds', [product('barbera')])])),
  menu('dinner', category('reds', [product('chianti'), product('barbera', 'Barbera again')])),
];

it('stores once what stands in several places, as it is at the first', () => {
  const { categories, products } = flattenStorefront({ menus: MENUS }, null);
  expect(categories).toMatchObject([
    { id: 'wines', parentCategoryId: null, menuIds: ['lunch'] },
    { id: 'reds', parentCategoryId: 'wines', menuIds: ['lunch', 'dinner'], productIds: ['barbera', 'chianti'] },
  ]);
  expect(products).toMatchObject([
    {
      name: 'barbera',
      placements: [
        { categoryId: 'reds', position: 0 },
        { categoryId: 'reds', position: 1 },
      ],
    },
    { name: 'chianti', placements: [{ categoryId: 'reds', position: 0 }] },
  ]);
});

it('takes places, colours and names for the kitchen from the meta', () => {
  const { categories, products } = flattenStorefront(
    { menus: [MENUS[1]!] },
    {
      categories: [{ id: 'reds', color: '#700' }],
      categoryProducts: [{ categoryId: 'reds', productId: 'chianti', position: 7 }],
      products: [{ id: 'chianti', internalName: 'CHI', askName: true, color: null }],
    },
  );
  expect(categories[0]!.color).toBe('#700');
  expect(products).toMatchObject([
    { internalName: 'CHI', askName: true, placements: [{ position: 7 }] },
    { internalName: null, askName: false, placements: [{ position: 1 }] },
  ]);
});

it('offers the active course markers of the menus, by their earliest place', () => {
  const marker = (id: string, status: 'active' | 'disabled' = 'active') =>
    ({ id, name: id, internalName: null, askName: false, type: 'course_marker', status, color: null }) as const;
  const markers = courseMarkersFromMeta({
    products: [marker('second'), marker('first'), marker('off', 'disabled'), marker('nowhere')],
    menuProducts: [
      { menuId: 'lunch', productId: 'second', position: 5 },
      { menuId: 'dinner', productId: 'second', position: 2 },
      { menuId: 'lunch', productId: 'first', position: 1 },
      { menuId: 'lunch', productId: 'off', position: 0 },
    ],
  });
  expect(markers).toEqual([
    { id: 'first', name: 'first', position: 1 },
    { id: 'second', name: 'second', position: 2 },
  ]);
});
