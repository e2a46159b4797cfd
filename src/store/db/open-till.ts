import { log } from '../../platform/log';
import type { OpenSqlite } from '../../platform/sqlite/binding';
import type { LocalDb } from '../local-db';
import { ensureUnregisteredCardMarker } from '../settings/unregistered-card-marker';
import { migrate } from './migrate';
import { openNativeDb } from './open';
import { LOOKUP_INDEXES } from './schema/lookup-indexes';

export const TILL_DATABASE = 'till.sqlite';

/** The till's own file, ready for every store: at the newest schema, with the settings that must never be absent. */
export function openTillDb(name: string = TILL_DATABASE, location?: string, open?: OpenSqlite): LocalDb {
  const db = openNativeDb(name, location, open);
  db.transaction(() => {
    migrate(db);
    ensureUnregisteredCardMarker(db);
  });
  // In one commit where all is well: each would cost the first start a write of its own.
  attempt(() => db.transaction(() => LOOKUP_INDEXES.forEach((index) => attempt(() => createIndex(db, index)))));
  return db;
}

const createIndex = (db: LocalDb, index: string) => db.transaction(() => db.exec(index));

/** A till that looks things up slowly still has its unsent orders. */
function attempt(create: () => void): void {
  try {
    create();
  } catch (error) {
    log.error('archivio: indice non creato, le ricerche saranno più lente', error);
  }
}
