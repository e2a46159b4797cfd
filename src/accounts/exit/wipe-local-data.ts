import type { LocalDb } from '../../store/local-db';

/** Empties every table and keeps the schema, so that the till can go on without being opened anew. */
export function wipeLocalData(db: LocalDb): void {
  db.transaction(() => {
    const tables = db.all<{ name: string }>(
      `SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'`,
    );
    for (const { name } of tables) db.run(`DELETE FROM "${name}"`);
  });
}
