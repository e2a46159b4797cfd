import { useEffect, useSyncExternalStore } from 'react';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { StoredRead } from '../../store/db/stored-read';
import type { LocalDb } from '../../store/local-db';
import { readTillIdentity } from '../../store/session/till-identity';
import { readLocationLogoKey } from '../../store/settings/session-identity';
import { customerDisplay, NO_BRAND, type DisplayBrand, type DisplaySnapshot } from './display-store';

const { subscribe, getSnapshot } = customerDisplay;

export const useCustomerDisplay = (): DisplaySnapshot => useSyncExternalStore(subscribe, getSnapshot, getSnapshot);

/** Shows the guests whose till this is, for as long as somebody is signed in. */
export function useCustomerDisplayBrand(db: LocalDb, signedIn: boolean): void {
  useEffect(() => {
    if (!signedIn) return customerDisplay.setBrand(NO_BRAND);
    const stored = new StoredRead(db);
    const show = () => void onceDiskIsWell(() => customerDisplay.setBrand(stored.read(readBrand)));
    show();
    return stored.follow(show);
  }, [db, signedIn]);
}

function readBrand(db: LocalDb): DisplayBrand {
  const { locationId, locationName } = readTillIdentity(db);
  return { locationName, logoKey: locationId === null ? null : readLocationLogoKey(db, locationId) };
}
