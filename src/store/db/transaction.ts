import type { LocalDb } from '../local-db';
import { DiskError } from './disk-error';

export interface Transactions {
  run: LocalDb['transaction'];
  isOpen(): boolean;
  /** To be called before anything outside a transaction. */
  ready(): void;
  /** Whether all that was written since the outermost level began still stands, so that a failed statement may be tried again. */
  isWhole(): boolean;
}

/**
 * `control` runs one transaction control statement on the connection, past the counting of writes; `insist` does the same,
 * and once more if the disk wouldn't have it.
 */
export function createTransactions(control: (sql: string) => void, insist: (sql: string) => void): Transactions {
  let depth = 0;
  /** SQLite undid the outer levels with the one that failed, as it may when the disk is full. */
  let isLost = false;
  /** The last transaction may still stand: not even its undoing came through. */
  let isStuck = false;

  /** Whoever called is owed the error that led here, so one of the undoing itself is dropped. */
  function attempt(sql: string): boolean {
    try {
      control(sql);
      return true;
    } catch {
      return false;
    }
  }

  function undo(level: number, savepoint: string): void {
    if (level === 0) {
      isStuck = !attempt('ROLLBACK');
    } else if (attempt(`ROLLBACK TO ${savepoint}`)) {
      attempt(`RELEASE ${savepoint}`);
    } else if (!isLost) {
      // An outer level that catches the error goes on writing: into a new transaction, which never commits.
      isLost = true;
      attempt('BEGIN');
    }
  }

  /** What is written into a transaction that nobody will commit is lost. */
  function ready(): void {
    if (!isStuck || depth > 0) return;
    attempt('ROLLBACK');
    // Only where none stands any more can another begin.
    if (!attempt('BEGIN')) throw new DiskError('The last transaction can’t be undone yet');
    isStuck = !attempt('ROLLBACK');
  }

  return {
    isOpen: () => depth > 0,
    ready,
    isWhole: () => {
      if (depth === 0) return true;
      // Only where none stands any more can another begin; it never commits.
      isLost ||= attempt('BEGIN');
      return !isLost;
    },
    run: (body) => {
      const level = depth;
      const savepoint = `local_db_sp_${level}`;
      if (level === 0) {
        ready();
        isLost = false;
      }
      insist(level === 0 ? 'BEGIN' : `SAVEPOINT ${savepoint}`);
      depth = level + 1;
      try {
        const result = body();
        if (isLost) throw new DiskError('SQLite rolled back the whole transaction, not only the level that failed');
        insist(level === 0 ? 'COMMIT' : `RELEASE ${savepoint}`);
        return result;
      } catch (error) {
        undo(level, savepoint);
        throw error;
      } finally {
        depth = level;
      }
    },
  };
}
