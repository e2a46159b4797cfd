import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import type { LocalDb } from '../local-db';
import { runDeviceChecks } from './contract-checks';
import { openNativeDb } from './open';

const folder = mkdtempSync(join(tmpdir(), 'till-'));
afterAll(() => rmSync(folder, { recursive: true }));
const openDb = (file: string) => openNativeDb(file, folder);

it('finds every promise kept, on a new file and on the one that the last run left', () => {
  const withoutTime = () =>
    runDeviceChecks(openDb).map((result) => ({ ...result, detail: result.detail.replace(/\d+ ms$/, '') }));
  const first = withoutTime();
  expect(first).toHaveLength(9);
  expect(first.filter(({ ok }) => !ok)).toEqual([]);
  expect(withoutTime()).toEqual(first);
});

it.each<[string, (db: LocalDb) => Partial<LocalDb>, string, string]>([
  [
    'answers later',
    (db) => ({ run: (sql, params) => Promise.resolve(db.run(sql, params)) as unknown as number }),
    'run sincrona',
    'run() returns a number, not a thenable',
  ],
  [
    'claims foreign keys that it lets pass',
    (db) => {
      db.exec('PRAGMA foreign_keys = OFF');
      const all = (sql: string, params?: []) =>
        sql === 'PRAGMA foreign_keys' ? [{ foreign_keys: 1 }] : db.all(sql, params);
      return { all: all as LocalDb['all'] };
    },
    'foreign key',
    'a dangling reference is refused: did not throw',
  ],
])('tells of a database that %s, and goes on', (_, fault, name, detail) => {
  const results = runDeviceChecks((file) => {
    const db = openDb(file);
    return { ...db, ...fault(db) };
  });
  expect(results.find((result) => result.name === name)).toEqual({ name, ok: false, detail });
  expect(results.at(-1)!.ok).toBe(true);
});
