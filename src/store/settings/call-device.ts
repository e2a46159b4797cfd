import type { LocalDb } from '../local-db';
import { SETTING_KEYS } from './setting-keys';
import { clearSetting, readSetting, writeSetting } from './settings';

/** The phone paired with the till to tell who is calling. */
export interface CallDevice {
  address: string;
  name: string;
}

export function readCallDevice(db: LocalDb): CallDevice | null {
  const address = readSetting(db, SETTING_KEYS.callDeviceAddress);
  return address === null ? null : { address, name: readSetting(db, SETTING_KEYS.callDeviceName) ?? '' };
}

export function writeCallDevice(db: LocalDb, { address, name }: CallDevice): void {
  db.transaction(() => {
    writeSetting(db, SETTING_KEYS.callDeviceAddress, address);
    writeSetting(db, SETTING_KEYS.callDeviceName, name);
  });
}

export function clearCallDevice(db: LocalDb): void {
  db.transaction(() => {
    clearSetting(db, SETTING_KEYS.callDeviceAddress);
    clearSetting(db, SETTING_KEYS.callDeviceName);
  });
}
