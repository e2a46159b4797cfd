import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import type { OpenSqlite, PrepareSqlite, SqliteValue } from './binding';
import { StatementCache } from './statement-cache';

let ownDirectory: string | undefined;

/** Node runs tests and measurements: what they don't place themselves goes when their process does. */
function defaultDirectory(): string {
  if (ownDirectory === undefined) {
    const made = mkdtempSync(join(tmpdir(), 'till-'));
    process.once('exit', () => rmSync(made, { recursive: true, force: true }));
    ownDirectory = made;
  }
  return ownDirectory;
}

/** Node takes every number for a REAL, and a text column would then hold "5.0". */
const keepWhole = (value: SqliteValue): SQLInputValue =>
  Number.isSafeInteger(value) ? BigInt(value as number) : value;

export const openSqlite: OpenSqlite = (name, location) => {
  const database = new DatabaseSync(name === ':memory:' ? name : join(location ?? defaultDirectory(), name));
  const statements = new StatementCache<StatementSync>(
    (sql) => database.prepare(sql),
    () => {}, // Node finalizes a statement when it collects it
  );
  return {
    exec: (sql) => database.exec(sql),
    run: (sql, params) => Number(statements.get(sql).run(...params.map(keepWhole)).changes),
    all: (sql, params) => statements.get(sql).all(...params.map(keepWhole)) as Record<string, SqliteValue>[],
    close: () => {
      statements.clear();
      database.close();
    },
  };
};

export const prepareSqlite: PrepareSqlite = async () => {};
