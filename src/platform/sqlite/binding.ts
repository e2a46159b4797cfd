export type BoundParameter = string | number | null | Uint8Array;

/** What a cell may be when a platform hands it up; the adapter in `src/store/db` turns it into an `SqlValue`. */
export type BoundValue = string | number | boolean | null | ArrayBuffer | ArrayBufferView;

/**
 * One open SQLite file, asked synchronously on the calling thread. Errors carry SQLite's own text.
 * `run` and `all` keep their statements prepared, so a text that comes again costs no parsing.
 */
export interface SqliteBinding {
  /** For schema statements and others that don't come twice. */
  exec(sql: string): void;
  /** Answers how many rows the statement changed. */
  run(sql: string, params: readonly BoundParameter[]): number;
  all(sql: string, params: readonly BoundParameter[]): Record<string, BoundValue>[];
  close(): void;
}

/**
 * Each platform file exports `openSqlite`; a file that doesn't exist yet is made, in the platform's own directory when no
 * location is given. `:memory:` is a private database. They also export `prepareSqlite`, to be awaited once before the
 * first open: the browser needs it, the others answer at once.
 */
export type OpenSqlite = (name: string, location?: string) => SqliteBinding;
export type PrepareSqlite = () => Promise<void>;
