import { openSqlite } from '../../platform/sqlite/index';
import type { LocalDb, SqlValue } from '../local-db';
import { createTransactionRunner } from './transaction';

const OPENING_PRAGMAS = ['PRAGMA journal_mode = WAL', 'PRAGMA foreign_keys = ON', 'PRAGMA temp_store = MEMORY'];

const NO_PARAMS: readonly SqlValue[] = [];

/** Opens the file, making it when it doesn't exist; without a location it lies in the platform's own directory. */
export function openNativeDb(name: string, location?: string): LocalDb {
  const binding = openSqlite(name, location);
  try {
    for (const pragma of OPENING_PRAGMAS) binding.exec(pragma);
  } catch (error) {
    binding.close();
    throw error;
  }

  let changes = 0;
  const control = (sql: string) => {
    try {
      binding.run(sql, NO_PARAMS);
    } finally {
      // What was read inside the level is no longer true, and SQLite may have rolled back before it was told to.
      if (sql.startsWith('ROLLBACK')) changes += 1;
    }
  };

  return {
    exec: (sql) => {
      changes += 1;
      binding.exec(sql);
    },
    run: (sql, params = NO_PARAMS) => {
      changes += 1;
      return binding.run(sql, params);
    },
    all: <Row>(sql: string, params: readonly SqlValue[] = NO_PARAMS) => binding.all(sql, params) as Row[],
    transaction: createTransactionRunner(control),
    close: () => binding.close(),
    changes: () => changes,
  };
}
