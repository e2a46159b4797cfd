import { expect, it } from 'vitest';
import { filterProductsByQuery } from './filter-products';

const named = (name: string, internalName: string | null = null) => ({ name, internalName });
const CARD = [named('Caffè'), named('Spaghetti al pomodoro'), named('Pomodori secchi'), named('Vino', 'Rosso sfuso')];

it.each([
  { query: '  ', found: [] },
  { query: 'POMO ', found: ['Spaghetti al pomodoro', 'Pomodori secchi'] },
  { query: 'sfuso', found: ['Vino'] },
  { query: 'caffe', found: [] },
])('finds $found with "$query"', ({ query, found }) => {
  expect(filterProductsByQuery(CARD, query).rows.map(({ name }) => name)).toEqual(found);
});

it.each([
  { matches: 30, truncatedCount: 0 },
  { matches: 31, truncatedCount: 1 },
])('shows 30 of $matches', ({ matches, truncatedCount }) => {
  const found = filterProductsByQuery(Array(matches).fill(named('Pizza')), 'piz');
  expect([found.rows.length, found.truncatedCount]).toEqual([30, truncatedCount]);
});
