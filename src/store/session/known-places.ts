import type { KnownBusiness, KnownLocation } from '../settings/session-identity';

/** What a place is called while the device knows no more than its id. */
export const UNNAMED_LOCATION = 'Sede corrente';
export const UNNAMED_BUSINESS = 'Attività corrente';

export const sessionBusinesses = (known: readonly KnownBusiness[], currentId: string | null): KnownBusiness[] =>
  withCurrent(known, currentId, UNNAMED_BUSINESS);

/** A fresh roster was just read from the cloud: a location that isn't on it no longer exists. */
export const sessionLocations = (
  known: readonly KnownLocation[],
  savedId: string | null,
  rosterIsFresh = false,
): KnownLocation[] => withCurrent(known, rosterIsFresh ? null : savedId, UNNAMED_LOCATION);

export const isLocationGone = (of: {
  rosterIsFresh: boolean;
  known: readonly KnownLocation[];
  savedId: string | null;
}): boolean => of.rosterIsFresh && of.savedId !== null && !lists(of.known, of.savedId);

const lists = (known: readonly KnownBusiness[], id: string) => known.some((one) => one.id === id);

const withCurrent = (known: readonly KnownBusiness[], id: string | null, name: string): KnownLocation[] =>
  id === null || lists(known, id) ? [...known] : [...known, { id, name }];
