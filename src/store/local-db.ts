import type { TableWatch } from './db/table-watch';

/** What SQLite stores in a cell, as the till reads it. */
export type SqlValue = string | number | null | Uint8Array;
export type SqlRow = Record<string, SqlValue>;

/** The till's one synchronous connection to its database. Every store, gesture and service is handed it and opens none. */
export interface LocalDb {
  exec(sql: string): void;
  /** Answers how many rows the statement changed. */
  run(sql: string, params?: readonly SqlValue[]): number;
  all<Row = SqlRow>(sql: string, params?: readonly SqlValue[]): Row[];
  /** Runs a synchronous body; inside another transaction the level is a savepoint. */
  transaction<T>(body: () => T): T;
  close(): void;
  /** A version of the content: moves with every write, so that read caches know when to forget. */
  changes(): number;
  /** Who stands on which tables, and what a commit has changed. */
  readonly tables: TableWatch;
}
