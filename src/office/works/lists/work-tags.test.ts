import { expect, test } from 'vitest';
import { sortWorkTags } from './work-tags';

test('tags stand in the order of the Italian alphabet, and equal names in a fixed one', () => {
  const tags = ['Zona nord', 'È urgente', 'Estero', 'Zona nord'].map((name, place) => ({ id: `t${9 - place}`, name }));
  expect(sortWorkTags(tags).map(({ id, name }) => `${name} ${id}`)).toEqual([
    'È urgente t8',
    'Estero t7',
    'Zona nord t6',
    'Zona nord t9',
  ]);
});
