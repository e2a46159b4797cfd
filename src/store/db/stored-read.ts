import type { LocalDb } from '../local-db';
import type { Tables } from './table-watch';

/** Reads from the database, and knows when what was read is out of date. */
export class StoredRead {
  private readonly db: LocalDb;
  private tables: Tables = new Set();
  private version = -1;

  constructor(db: LocalDb) {
    this.db = db;
  }

  read<Answer>(read: (db: LocalDb) => Answer): Answer {
    const { answer, tables } = this.db.tables.reading(() => read(this.db));
    this.tables = tables;
    this.version = this.db.tables.versionOf(tables);
    return answer;
  }

  /** Nothing that the answer stands on has changed since. */
  isCurrent(): boolean {
    return this.version === this.db.tables.versionOf(this.tables);
  }

  /**
   * Calls `readAgain` after each change, but not more often than once in `everyMs`: where much changes and a long list
   * takes a moment to read. Answers how to stop it.
   */
  follow(readAgain: () => void, everyMs = 0): () => void {
    let soon: ReturnType<typeof setTimeout> | undefined;
    const readSoon = () => {
      soon ??= setTimeout(() => {
        soon = undefined;
        if (!this.isCurrent()) readAgain();
      }, everyMs);
    };
    const stop = this.db.tables.follow(() => {
      if (!this.isCurrent()) readSoon();
    });
    return () => {
      stop();
      clearTimeout(soon);
    };
  }
}
