import { parseJsonList } from '../../domain/json';
import { validateOpeningHours, type OpeningHours } from '../../domain/time/opening-hours';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import { SETTING_KEYS } from './setting-keys';
import { readSetting, writeSetting } from './settings';

export interface KnownBusiness {
  id: string;
  name: string;
}

/** What a location shows of itself on pages and receipts. */
interface LocationProfile {
  logoKey?: string | null;
  openingHours?: OpeningHours | null;
  email?: string | null;
}

export interface KnownLocation extends KnownBusiness {
  timeZone?: string;
  logoKey?: string;
  openingHours?: OpeningHours;
  email?: string;
}

type LocationToStore = Pick<KnownLocation, 'id' | 'name' | 'timeZone'> & LocationProfile;

export const DEFAULT_LOCATION_TIME_ZONE = 'Europe/Rome';

export const readBusinessId = (db: LocalDb) => readSetting(db, SETTING_KEYS.businessId);

export function readKnownBusinesses(db: LocalDb): KnownBusiness[] {
  return parseJsonList(readSetting(db, SETTING_KEYS.businesses))
    .filter(isNamed)
    .map(({ id, name }) => ({ id, name }));
}

/** Asked by every screen that shows a time, so one parsed list is shared until the next write. */
export function readKnownLocations(db: LocalDb): readonly KnownLocation[] {
  return cachedRead(db, 'known-locations', () =>
    parseJsonList(readSetting(db, SETTING_KEYS.locations)).filter(isNamed).map(toKnownLocation),
  );
}

const knownLocation = (db: LocalDb, locationId: string) => readKnownLocations(db).find(({ id }) => id === locationId);

export const readLocationTimeZone = (db: LocalDb, locationId: string) =>
  knownLocation(db, locationId)?.timeZone ?? DEFAULT_LOCATION_TIME_ZONE;
export const readLocationLogoKey = (db: LocalDb, locationId: string) => knownLocation(db, locationId)?.logoKey ?? null;
export const readLocationEmail = (db: LocalDb, locationId: string) => knownLocation(db, locationId)?.email ?? null;
export const readLocationOpeningHours = (db: LocalDb, locationId: string) =>
  knownLocation(db, locationId)?.openingHours ?? null;

export function writeSessionIdentity(
  db: LocalDb,
  identity: { businessId: string; businesses: readonly KnownBusiness[]; locations: readonly LocationToStore[] },
): void {
  db.transaction(() => {
    writeSetting(db, SETTING_KEYS.businessId, identity.businessId);
    writeSetting(
      db,
      SETTING_KEYS.businesses,
      JSON.stringify(identity.businesses.map(({ id, name }) => ({ id, name }))),
    );
    writeLocations(db, identity.locations);
  });
}

/** Replaces what a known location shows of itself; one that this device doesn't know stays unknown. */
export function writeLocationProfile(db: LocalDb, locationId: string, profile: LocationProfile): void {
  const locations = readKnownLocations(db);
  if (!locations.some(({ id }) => id === locationId)) return;
  const { logoKey, openingHours, email } = profile;
  writeLocations(
    db,
    locations.map((location) =>
      location.id === locationId ? { ...location, logoKey, openingHours, email } : location,
    ),
  );
}

function writeLocations(db: LocalDb, locations: readonly LocationToStore[]): void {
  // JSON leaves out what is undefined: a member that a location doesn't have is not stored as null.
  const stored = locations.map(({ id, name, timeZone, logoKey, openingHours, email }) => ({
    id,
    name,
    timeZone,
    logoKey: logoKey ?? undefined,
    openingHours: openingHours ?? undefined,
    email: email ?? undefined,
  }));
  writeSetting(db, SETTING_KEYS.locations, JSON.stringify(stored));
}

type NamedRecord = KnownBusiness & Record<string, unknown>;

function isNamed(value: unknown): value is NamedRecord {
  const record = value as NamedRecord | null;
  return typeof record === 'object' && typeof record?.id === 'string' && typeof record.name === 'string';
}

function toKnownLocation({ id, name, timeZone, logoKey, openingHours, email }: NamedRecord): KnownLocation {
  const hours = validateOpeningHours(openingHours);
  return {
    id,
    name,
    timeZone: textOrNone(timeZone),
    logoKey: textOrNone(logoKey),
    openingHours: hours.ok ? hours.value : undefined,
    email: textOrNone(email),
  };
}

const textOrNone = (value: unknown) => (typeof value === 'string' ? value : undefined);
