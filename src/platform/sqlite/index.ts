import { openDatabaseSync, type SQLiteStatement } from 'expo-sqlite';
import type { OpenSqlite, PrepareSqlite, SqliteValue } from './binding';
import { fromNativeRows } from './native-rows';
import { StatementCache } from './statement-cache';

export const openSqlite: OpenSqlite = (name, location) => {
  // Without a connection of its own, a second open of the same name would be handed this one.
  const database = openDatabaseSync(name, { useNewConnection: true }, location);
  const statements = new StatementCache<SQLiteStatement>((sql) => database.prepareSync(sql), release);
  const execute = (sql: string, params: readonly SqliteValue[]) =>
    statements.get(sql).executeSync<Record<string, SqliteValue>>(params as SqliteValue[]);

  return {
    exec: (sql) => database.execSync(sql),
    run: (sql, params) => {
      const result = execute(sql, params);
      // A statement that stopped at a row would hold up the next COMMIT.
      result.resetSync();
      return result.changes;
    },
    all: (sql, params) => fromNativeRows(execute(sql, params).getAllSync()),
    close: () => {
      statements.clear();
      database.closeSync();
    },
  };
};

/** SQLite repeats a statement's last error when it lets it go; whoever ran it has had it already. */
function release(statement: SQLiteStatement): void {
  try {
    statement.finalizeSync();
  } catch {}
}

export const prepareSqlite: PrepareSqlite = async () => {};
