import { openDatabaseSync } from 'expo-sqlite';
import type { SQLiteStatement } from 'expo-sqlite';
import type { BoundParameter, BoundValue, OpenSqlite, PrepareSqlite } from './binding';
import { StatementCache } from './statement-cache';

export const openSqlite: OpenSqlite = (name, location) => {
  // Without a connection of its own, a second open of the same name would be handed this one.
  const database = openDatabaseSync(name, { useNewConnection: true }, location);
  const statements = new StatementCache<SQLiteStatement>((sql) => database.prepareSync(sql), release);
  const execute = (sql: string, params: readonly BoundParameter[]) =>
    statements.get(sql).executeSync<Record<string, BoundValue>>(params as BoundParameter[]);

  return {
    exec: (sql) => database.execSync(sql),
    run: (sql, params) => {
      const result = execute(sql, params);
      // A statement that stopped at a row would hold up the next COMMIT.
      result.resetSync();
      return result.changes;
    },
    all: (sql, params) => execute(sql, params).getAllSync(),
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
