import { expect, test } from 'vitest';
import { findSimilarProducts, similarityKey } from './similar-products';

const named = (name: string | null, internalName: string | null = null) => ({ name, internalName });
const candidate = (name: string, pricesCents: number[] = []) => ({
  item: name,
  key: similarityKey({ ...named(name), pricesCents }),
});

test.each([
  ['Caffè', 'caffe', 'same'],
  ['Coca-Cola', 'coca cola', 'same'],
  ['Pizza Margherita', 'margherita pizza', 'contained'],
  ['Pizza Margherita', 'Pizza', 'contained'],
  ['Tiramisu', 'Tiramsiu', 'typo'],
  ['Margherita', 'Margarita', 'typo'],
  ['Acqua', 'Acqa', 'typo'],
  ['Acqua', 'Aqau', undefined],
  ['Cola', 'Coca', undefined],
  ['Margherita', 'Marinara', undefined],
  ['?!', '?!', undefined],
])('%s and %s: %s', (name, other, kind) => {
  expect(findSimilarProducts({ ...named(name), priceCents: null }, [candidate(other)])[0]?.kind).toBe(kind);
});

test('the surest duplicates come first, by either name, and only at the same price', () => {
  const product = { ...named('Spritz Aperol', 'Spritz'), priceCents: 500 };
  const candidates = [
    candidate('Spritx', [500]),
    candidate('Spritz Campari', [500]),
    candidate('Spritz', [450, 500]),
    candidate('Spritz Aperol', [600]),
    candidate('Spritz Select', [500]),
    candidate('Aperol Spritz'),
  ];
  expect(findSimilarProducts(product, candidates)).toEqual([
    { item: 'Spritz', kind: 'same' },
    { item: 'Spritz Campari', kind: 'contained' },
    { item: 'Spritz Select', kind: 'contained' },
    { item: 'Spritx', kind: 'typo' },
  ]);
});
