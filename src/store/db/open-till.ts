import type { LocalDb } from '../local-db';
import { ensureUnregisteredCardMarker } from '../settings/unregistered-card-marker';
import { migrate } from './migrate';
import { openNativeDb } from './open';
import { LOOKUP_INDEXES } from './schema/lookup-indexes';

export const TILL_DATABASE = 'till.sqlite';

/** The till's own file, ready for every store: at the newest schema, with its indexes and the settings that must never be absent. */
export function openTillDb(name: string = TILL_DATABASE, location?: string): LocalDb {
  const db = openNativeDb(name, location);
  db.transaction(() => {
    migrate(db);
    for (const index of LOOKUP_INDEXES) db.exec(index);
    ensureUnregisteredCardMarker(db);
  });
  return db;
}
