import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { LocalDb } from '../local-db';
import { type LocationId, asLocationId } from '../permissions/ids';
import { readSelectedLocationId } from '../settings/session-choice';
import { readKnownLocations } from '../settings/session-identity';
import { refreshSessionIdentity } from './session-identity-refresh';

/** Where the device works, or last worked, as far as its own data tell. */
export const lastKnownLocationId = (db: LocalDb): LocationId | null =>
  readSelectedLocationId(db) ??
  locationIn(db, 'SELECT location_id FROM catalog_entity LIMIT 1') ??
  locationIn(db, 'SELECT location_id FROM work_order ORDER BY created_at DESC, id DESC LIMIT 1');

const locationIn = (db: LocalDb, sql: string) => {
  const row = db.all<{ location_id: string }>(sql)[0];
  return row ? asLocationId(row.location_id) : null;
};

export async function resolveLocationId(executor: GraphqlExecutor, db: LocalDb): Promise<LocationId | null> {
  const known = lastKnownLocationId(db);
  if (known !== null) return known;
  if ((await refreshSessionIdentity(executor, db)) === null) return null;
  const first = readKnownLocations(db)[0];
  return first ? asLocationId(first.id) : null;
}
