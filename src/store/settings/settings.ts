import { openAtRest, sealAtRest } from '../../platform/at-rest/at-rest';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import { SETTING_KEYS } from './setting-keys';

/** Whoever copies the file off the device must not be able to speak for the till. */
const isSecret = (key: string) => key === SETTING_KEYS.lanKeys;

export function readSetting(db: LocalDb, key: string): string | null {
  return cachedRead(db, `setting:${key}`, () => {
    const row = db.all<{ value: string }>('SELECT value FROM local_setting WHERE key = ?', [key])[0];
    if (!row) return null;
    const stored = String(row.value);
    return isSecret(key) ? openSecret(db, key, stored) : stored;
  });
}

export function writeSetting(db: LocalDb, key: string, value: string): void {
  db.run(
    'INSERT INTO local_setting (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value',
    [key, isSecret(key) ? sealAtRest(value) : value],
  );
}

export function clearSetting(db: LocalDb, key: string): void {
  db.run('DELETE FROM local_setting WHERE key = ?', [key]);
}

export const readFlag = (db: LocalDb, key: string) => readSetting(db, key) === '1';

export function writeFlag(db: LocalDb, key: string, flag: boolean): void {
  if (flag) writeSetting(db, key, '1');
  else clearSetting(db, key);
}

function openSecret(db: LocalDb, key: string, stored: string): string | null {
  const isSealed = /^[0-9a-f]+$/.test(stored);
  if (isSealed) return openAtRest(stored);
  // Earlier tills kept it in the clear.
  writeSetting(db, key, stored);
  return stored;
}
