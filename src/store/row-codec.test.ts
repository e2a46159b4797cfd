import { globSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { expect, it } from 'vitest';
import { openTillDb } from './db/open-till';
import { codecs } from './row-codec';

it('reads as never empty only what its column never lets be empty, or an update would hide the rows of before', async () => {
  const files = globSync('src/**/*.ts').filter((file) => readFileSync(file, 'utf8').includes('rowCodec<'));
  for (const file of files) await import(resolve(file));
  expect(codecs.length).toBeGreaterThanOrEqual(files.length - 1);

  const db = openTillDb(':memory:');
  const refusesNull = ({ column, read }: (typeof codecs)[number]['cells'][number]) => {
    try {
      read(null, column);
      return false;
    } catch {
      return true;
    }
  };
  for (const { table, cells } of codecs) {
    const columns = db.all<{ name: string; notnull: number; pk: number }>(`PRAGMA table_info(${table})`);
    const mayBeEmpty = columns.filter(({ notnull, pk }) => !notnull && !pk).map(({ name }) => name);
    const wrong = cells.filter(refusesNull).filter(({ column }) => mayBeEmpty.includes(column));
    expect(wrong.map(({ column }) => `${table}.${column}`)).toEqual([]);
  }
});
