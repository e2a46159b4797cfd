import { expect, test } from 'vitest';
import { sortProductIds, type ProductSortKey } from './product-order';

const product = (id: string, name: string, priceCents: number | null) => ({ id, name, priceCents });
const products = [
  product('tea2', 'Tè', 200),
  product('water', 'acqua', null),
  product('tea1', 'Tè', 200),
  product('juice', 'Àrancia', null),
  product('coffee', 'Caffè', 110),
  product('thermos', 'Termos', 200),
];

test.each<[ProductSortKey, string[]]>([
  ['name-asc', ['water', 'juice', 'coffee', 'tea1', 'tea2', 'thermos']],
  ['name-desc', ['thermos', 'tea1', 'tea2', 'coffee', 'juice', 'water']],
  ['price-asc', ['coffee', 'tea1', 'tea2', 'thermos', 'water', 'juice']],
  ['price-desc', ['tea1', 'tea2', 'thermos', 'coffee', 'water', 'juice']],
])('%s', (key, ids) => {
  expect(sortProductIds(products, key)).toEqual(ids);
});
