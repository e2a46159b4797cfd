import { expect, it } from 'vitest';
import { StatementCache } from './statement-cache';

it('prepares a text once, and lets go of the least recently used when there are too many', () => {
  const prepared: string[] = [];
  const released: string[] = [];
  const cache = new StatementCache<string>(
    (sql) => (prepared.push(sql), sql),
    (sql) => released.push(sql),
  );
  for (let n = 0; n < 256; n++) cache.get(`${n}`);
  cache.get('0');
  cache.get('one too many');
  cache.get('0');
  expect(prepared).toHaveLength(257);
  expect(released).toEqual(['1']);
  cache.clear();
  expect(released.toSorted()).toEqual(prepared.toSorted());
});
