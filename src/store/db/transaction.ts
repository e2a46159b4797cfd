import type { LocalDb } from '../local-db';

/** `control` runs one transaction control statement on the connection, past the counting of writes. */
export function createTransactionRunner(control: (sql: string) => void): LocalDb['transaction'] {
  let depth = 0;

  return (body) => {
    const level = depth;
    const savepoint = `local_db_sp_${level}`;
    control(level === 0 ? 'BEGIN' : `SAVEPOINT ${savepoint}`);
    depth = level + 1;
    try {
      const result = body();
      control(level === 0 ? 'COMMIT' : `RELEASE ${savepoint}`);
      return result;
    } catch (error) {
      undo(control, level === 0 ? ['ROLLBACK'] : [`ROLLBACK TO ${savepoint}`, `RELEASE ${savepoint}`]);
      throw error;
    } finally {
      depth = level;
    }
  };
}

/** The caller is owed the error that made us roll back, so one of the rollback itself is dropped. */
function undo(control: (sql: string) => void, statements: readonly string[]): void {
  try {
    for (const sql of statements) control(sql);
  } catch {}
}
