import type { LocalDb } from '../local-db';
import { DiskError } from './disk-error';
import type { Tables } from './table-watch';

const DISK_PAUSE_MS = 1000;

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
    const readIn = (ms: number) => {
      soon ??= setTimeout(() => {
        soon = undefined;
        if (this.isCurrent()) return;
        try {
          readAgain();
        } catch (error) {
          if (!(error instanceof DiskError)) throw error;
          // Nobody waits for it, and what is shown is still out of date.
          readIn(DISK_PAUSE_MS);
        }
      }, ms);
    };
    const stop = this.db.tables.follow(() => {
      if (!this.isCurrent()) readIn(everyMs);
    });
    return () => {
      stop();
      clearTimeout(soon);
    };
  }
}
