import { useEffect, useSyncExternalStore } from 'react';
import type { LocalDb } from '../../store/local-db';
import { readTillIdentity } from '../../store/session/till-identity';
import { readLocationLogoKey } from '../../store/settings/session-identity';
import { customerDisplay, NO_BRAND, type DisplayBrand, type DisplaySnapshot } from './display-store';

const { subscribe, getSnapshot } = customerDisplay;

export const useCustomerDisplay = (): DisplaySnapshot => useSyncExternalStore(subscribe, getSnapshot, getSnapshot);

/** Shows the guests whose till this is, for as long as somebody is signed in. */
export function useCustomerDisplayBrand(db: LocalDb, signedIn: boolean, locationId: string | null): void {
  useEffect(() => customerDisplay.setBrand(signedIn ? readBrand(db) : NO_BRAND), [db, signedIn, locationId]);
}

function readBrand(db: LocalDb): DisplayBrand {
  const { locationId, locationName } = readTillIdentity(db);
  return { locationName, logoKey: locationId === null ? null : readLocationLogoKey(db, locationId) };
}
