import { expect, it } from 'vitest';
import { group, ingredient, option } from './modifier-fixtures';
import { shouldShowModifierSearch, visibleModifierGroups } from './modifier-search';

const GROUPS = [
  group('Salse', [option('Pomodòro'), option('Crème fraîche'), option('Maionese')]),
  ingredient('Basilico', [option('Extra pomodoro', 0, 'add')]),
];
const ALLERGIES = ingredient('Ingredienti', [option('Senza aglio', 0, 'remove'), option('Senza noci', 0, 'remove')]);

it.each([
  { query: ' ', found: ['Pomodòro', 'Crème fraîche', 'Maionese', 'Extra pomodoro'] },
  { query: 'POMODORO ', found: ['Pomodòro'] },
  { query: 'creme', found: ['Crème fraîche'] },
  { query: 'basil', found: ['Extra pomodoro'] },
  { query: 'salse', found: [] },
  { query: 'noci', groups: [ALLERGIES], found: ['Senza noci'] },
])('"$query" finds $found', ({ query, groups = GROUPS, found }) => {
  expect(visibleModifierGroups(groups, query).flatMap(({ options }) => options.map(({ name }) => name))).toEqual(found);
});

it('offers a search from the ninth row that is drawn', () => {
  const options = (count: number) => Array.from({ length: count }, (_, index) => option(`${index}`));
  const notDrawn = ingredient('Sale', options(5));
  expect(shouldShowModifierSearch([group('Salse', options(7)), GROUPS[1]!, notDrawn])).toBe(false);
  expect(shouldShowModifierSearch([group('Salse', options(8)), GROUPS[1]!, notDrawn])).toBe(true);
});
