import { openingHoursFromDays } from '../../domain/time/opening-hours';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { LocationsDocument, MyBusinessesDocument, PosLocationLogoDocument } from '../../api/operations/tills/identity';
import { messageOf } from '../catalogue/sync-result';
import { DiskError } from '../db/disk-error';
import type { LocalDb } from '../local-db';
import { log } from '../../platform/log';
import { clearSessionChoice } from '../settings/session-choice';
import {
  readBusinessId,
  readKnownLocations,
  readLocationEmail,
  readLocationLogoKey,
  readLocationOpeningHours,
  writeLocationProfile,
  writeSessionIdentity,
} from '../settings/session-identity';

/**
 * Reads the user's businesses, and the locations of the one to work for: the one asked for, else the stored one while
 * the user has it, else their first. Answers its id; null when nothing was learnt, or when the user doesn't have the
 * business asked for. With `staysHere` the device keeps its business though they have left: their colleagues work there.
 */
export async function refreshSessionIdentity(
  executor: GraphqlExecutor,
  db: LocalDb,
  wantedId?: string,
  { staysHere = false } = {},
): Promise<string | null> {
  try {
    const { myBusinesses } = await executor.execute(MyBusinessesDocument);
    const storedId = readBusinessId(db);
    const found = myBusinesses.find(({ id }) => id === (wantedId ?? storedId));
    const mayMove = wantedId === undefined && !(staysHere && storedId !== null);
    const business = found ?? (mayMove ? myBusinesses[0] : undefined);
    if (!business) return null;

    const { locations } = await executor.execute(LocationsDocument, { businessId: business.id });
    if (locations.length === 0 && business.id === storedId && readKnownLocations(db).length > 0) {
      log.warn('catalogo: elenco delle sedi vuoto dal server, non applicato');
      return null;
    }
    // Somebody who has moved the device to another business meanwhile is not sent back.
    const currentId = readBusinessId(db);
    if (wantedId === undefined && currentId !== storedId) return currentId;
    db.transaction(() => {
      if (storedId !== null && storedId !== business.id) clearSessionChoice(db);
      writeSessionIdentity(db, {
        businessId: business.id,
        businesses: myBusinesses,
        locations: locations.map(({ id, name, timeZone }) => ({
          id,
          name,
          timeZone: timeZone ?? undefined,
          logoKey: readLocationLogoKey(db, id),
          openingHours: readLocationOpeningHours(db, id),
          email: readLocationEmail(db, id),
        })),
      });
    });
    for (const { id } of locations) void refreshLocationProfile(executor, db, id);
    return business.id;
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.warn('catalogo: identità di sessione non aggiornata', messageOf(error));
    return null;
  }
}

async function refreshLocationProfile(executor: GraphqlExecutor, db: LocalDb, id: string): Promise<void> {
  try {
    const { storefrontLocation } = await executor.execute(PosLocationLogoDocument, { id });
    const { logoKey, openingHours, email } = storefrontLocation?.profile ?? {};
    writeLocationProfile(db, id, {
      logoKey,
      openingHours: openingHours?.length ? openingHoursFromDays(openingHours) : null,
      email,
    });
  } catch (error) {
    log.warn('catalogo: logo della sede non aggiornato', id, messageOf(error));
  }
}

/** Moves the device to another of the user's businesses, where everything is to be chosen anew. */
export const selectSessionBusiness = async (
  executor: GraphqlExecutor,
  db: LocalDb,
  businessId: string,
): Promise<boolean> => (await refreshSessionIdentity(executor, db, businessId)) === businessId;
