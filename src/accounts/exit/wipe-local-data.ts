import { dropDeletedRows } from '../../store/db/drop-deleted-rows';
import type { LocalDb } from '../../store/local-db';

/** Empties every table and keeps the schema, so that the till can go on without being opened anew. The file may be sold with its device. */
export function wipeLocalData(db: LocalDb): void {
  db.transaction(() => {
    const tables = db.all<{ name: string }>(
      `SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'`,
    );
    for (const { name } of tables) db.run(`DELETE FROM "${name}"`);
  });
  dropDeletedRows(db);
}
