import { parseJson } from '../../domain/json';
import { TILL_GATE_SOURCES, type PermissionKey, type TillGateKey } from '../../domain/permission-keys';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import { SETTING_KEYS } from '../settings/setting-keys';
import { readSetting, writeSetting } from '../settings/settings';
import { hasPermission } from './active-permissions';

const isGate = (key: PermissionKey): key is TillGateKey => Object.hasOwn(TILL_GATE_SOURCES, key);

/** The permission keys that the server says it knows; null when it never said. */
export function readKnownPermissionKeys(db: LocalDb): ReadonlySet<string> | null {
  return cachedRead(db, 'known-permission-keys', () => {
    const keys = parseJson(readSetting(db, SETTING_KEYS.knownPermissionKeys));
    return Array.isArray(keys) ? new Set(keys.filter((key) => typeof key === 'string')) : null;
  });
}

export function writeKnownPermissionKeys(db: LocalDb, keys: Iterable<string>): void {
  const text = JSON.stringify([...new Set(keys)].sort());
  // Every catalogue download brings the same list; writing it would make every screen read the database again.
  if (text !== readSetting(db, SETTING_KEYS.knownPermissionKeys)) {
    writeSetting(db, SETTING_KEYS.knownPermissionKeys, text);
  }
}

/** The permission to test in place of `key`. */
export function tillGateKey(key: PermissionKey, knownKeys: ReadonlySet<string> | null): PermissionKey {
  return isGate(key) && !knownKeys?.has(key) ? TILL_GATE_SOURCES[key] : key;
}

export const tillGateKeyIn = (db: LocalDb, key: PermissionKey) => tillGateKey(key, readKnownPermissionKeys(db));

/** Whether the account now using the till may pass the gate. */
export const tillCan = (db: LocalDb, locationId: string, key: PermissionKey) =>
  hasPermission(db, locationId, tillGateKeyIn(db, key));
