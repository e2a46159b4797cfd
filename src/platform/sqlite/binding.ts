/** What goes in as a parameter and comes back as a cell. */
export type SqliteValue = string | number | null | Uint8Array;

/**
 * One open SQLite file, asked synchronously on the calling thread. Errors carry SQLite's own text.
 * `run` and `all` keep their statements prepared, so a text that comes again costs no parsing.
 */
interface SqliteBinding {
  /** For schema statements and others that don't come twice. */
  exec(sql: string): void;
  /** Answers how many rows the statement changed. */
  run(sql: string, params: readonly SqliteValue[]): number;
  /** Answers each row as a record of its columns, in their order. */
  all(sql: string, params: readonly SqliteValue[]): Record<string, SqliteValue>[];
  close(): void;
}

/**
 * Opens a file, or makes it, in the platform's own directory when no location is given. `:memory:` is a private database.
 * Each platform file exports it as `openSqlite`.
 */
export type OpenSqlite = (name: string, location?: string) => SqliteBinding;

/** To be awaited before the first open: a browser has its database in a worker. Exported as `prepareSqlite`. */
export type PrepareSqlite = () => Promise<void>;
