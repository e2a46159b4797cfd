import { expect, test } from 'vitest';
import { createRowViews } from './row-views';

test('a row keeps its view, and only scrolling hands a view on to another row', () => {
  const viewsFor = createRowViews();
  const shown = (data: string, ...keys: string[]) =>
    viewsFor(keys, data).map(({ view, place }) => `${view}${keys[place]}`);
  expect(shown('before', 'a', 'b', 'c')).toEqual(['0a', '1b', '2c']);
  expect(shown('before', 'b', 'c', 'd')).toEqual(['0d', '1b', '2c']);
  expect(shown('before', 'a', 'b', 'c')).toEqual(['0a', '1b', '2c']);
  expect(shown('after', 'new', 'a', 'c')).toEqual(['0a', '2c', '3new']);
});
