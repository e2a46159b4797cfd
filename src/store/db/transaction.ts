import type { LocalDb } from '../local-db';

/** `control` runs one transaction control statement on the connection, past the counting of writes. */
export function createTransactionRunner(control: (sql: string) => void): LocalDb['transaction'] {
  let depth = 0;
  /** SQLite undid the outer levels with the one that failed, as it may when the disk is full. */
  let isLost = false;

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
      attempt('ROLLBACK');
    } else if (attempt(`ROLLBACK TO ${savepoint}`)) {
      attempt(`RELEASE ${savepoint}`);
    } else if (!isLost) {
      // An outer level that catches the error goes on writing: into a new transaction, which never commits.
      isLost = true;
      attempt('BEGIN');
    }
  }

  return (body) => {
    const level = depth;
    const savepoint = `local_db_sp_${level}`;
    if (level === 0) isLost = false;
    control(level === 0 ? 'BEGIN' : `SAVEPOINT ${savepoint}`);
    depth = level + 1;
    try {
      const result = body();
      if (isLost) throw new Error('SQLite rolled back the whole transaction, not only the level that failed');
      control(level === 0 ? 'COMMIT' : `RELEASE ${savepoint}`);
      return result;
    } catch (error) {
      undo(level, savepoint);
      throw error;
    } finally {
      depth = level;
    }
  };
}
