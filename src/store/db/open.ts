import { openSqlite } from '../../platform/sqlite/index';
import type { LocalDb, SqlValue } from '../local-db';
import { diskErrorOf, isOfTheDisk } from './disk-error';
import { TableWatch } from './table-watch';
import { createTransactions } from './transaction';

const OPENING_PRAGMAS = ['PRAGMA journal_mode = WAL', 'PRAGMA foreign_keys = ON', 'PRAGMA temp_store = MEMORY'];

const NO_PARAMS: readonly SqlValue[] = [];

/** Opens the file, making it when it doesn't exist; without a location it lies in the platform's own directory. */
export function openNativeDb(name: string, location?: string, open = openSqlite): LocalDb {
  const binding = open(name, location);
  try {
    for (const pragma of OPENING_PRAGMAS) binding.exec(pragma);
  } catch (error) {
    binding.close();
    throw diskErrorOf(error);
  }

  let changes = 0;
  const tables = new TableWatch();

  /** A busy file or a full disk is often well again at once. */
  function twice<Result>(work: () => Result): Result {
    try {
      return work();
    } catch (error) {
      if (!isOfTheDisk(error)) throw error;
      if (!transactions.isWhole()) throw diskErrorOf(error);
      try {
        return work();
      } catch {
        throw diskErrorOf(error);
      }
    }
  }

  function write<Result>(sql: string, work: () => Result): Result {
    transactions.ready();
    changes += 1;
    const result = twice(work);
    tables.noteWrite(sql);
    if (!transactions.isOpen()) tables.committed();
    return result;
  }

  const control = (sql: string) => {
    try {
      binding.run(sql, NO_PARAMS);
    } finally {
      // What was read inside the level is no longer true, and SQLite may have rolled back before it was told to.
      if (sql.startsWith('ROLLBACK')) changes += 1;
    }
  };
  const transactions = createTransactions(control, (sql) => twice(() => control(sql)));

  return {
    exec: (sql) => write(sql, () => binding.exec(sql)),
    run: (sql, params = NO_PARAMS) => write(sql, () => binding.run(sql, params)),
    all: <Row>(sql: string, params: readonly SqlValue[] = NO_PARAMS) => {
      transactions.ready();
      tables.noteQuery(sql);
      return twice(() => binding.all(sql, params)) as Row[];
    },
    transaction: (body) => {
      if (transactions.isOpen()) return transactions.run(body);
      try {
        const result = transactions.run(body);
        tables.committed();
        return result;
      } catch (error) {
        tables.undone();
        throw error;
      }
    },
    close: () => binding.close(),
    changes: () => changes,
    tables,
  };
}
