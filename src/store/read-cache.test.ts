import { expect, it, vi } from 'vitest';
import { openNativeDb } from './db/open';
import { cachedRead } from './read-cache';

it('reads each key once until the next write, nulls too', () => {
  const db = openNativeDb(':memory:');
  db.exec('CREATE TABLE t (a)');
  const none = vi.fn(() => null);
  const rows = vi.fn(() => db.all('SELECT * FROM t'));
  const readBoth = () => [cachedRead(db, 'none', none), cachedRead(db, 'rows', rows)];
  expect(readBoth()).toEqual([null, []]);
  expect(readBoth()[1]).toBe(readBoth()[1]);
  expect([none, rows].map((read) => read.mock.calls.length)).toEqual([1, 1]);

  db.run('DELETE FROM t');
  readBoth();
  expect([none, rows].map((read) => read.mock.calls.length)).toEqual([2, 2]);
});

it('remembers no failed read, and nothing for a connection that counts no writes', () => {
  const { changes: _, ...uncounted } = openNativeDb(':memory:');
  const db = openNativeDb(':memory:');
  const failing = () => {
    throw new Error('locked');
  };
  expect(() => cachedRead(db, 'n', failing)).toThrow('locked');
  expect(cachedRead(db, 'n', () => 1)).toBe(1);
  expect(cachedRead(uncounted, 'n', () => 1)).toBe(1);
  expect(cachedRead(uncounted, 'n', () => 2)).toBe(2);
});
