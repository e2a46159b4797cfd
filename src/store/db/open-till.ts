import { log } from '../../platform/log';
import type { LocalDb } from '../local-db';
import { ensureUnregisteredCardMarker } from '../settings/unregistered-card-marker';
import { migrate } from './migrate';
import { openNativeDb } from './open';
import { LOOKUP_INDEXES } from './schema/lookup-indexes';

export const TILL_DATABASE = 'till.sqlite';

/** The till's own file, ready for every store: at the newest schema, with the settings that must never be absent. */
export function openTillDb(name: string = TILL_DATABASE, location?: string): LocalDb {
  const db = openNativeDb(name, location);
  db.transaction(() => {
    migrate(db);
    ensureUnregisteredCardMarker(db);
  });
  for (const index of LOOKUP_INDEXES) createIndex(db, index);
  return db;
}

/** A till that looks things up slowly still has its unsent orders. */
function createIndex(db: LocalDb, index: string): void {
  try {
    db.exec(index);
  } catch (error) {
    log.error('archivio: indice non creato, le ricerche saranno più lente', index, error);
  }
}
