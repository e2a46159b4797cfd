import { beforeAll, expect, it } from 'vitest';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { openTillDb } from '../db/open-till';
import { SETTING_KEYS } from './setting-keys';
import { readSetting, writeSetting } from './settings';

const KEYS = '[{"id":"k1","secret":"s3cret"}]';

beforeAll(() => loadAtRestKey(memoryKeyStore()));

const newDb = () => openTillDb(':memory:');

it('keeps the LAN keys unreadable in the file, also those that an earlier till left in the clear', () => {
  const written = newDb();
  writeSetting(written, SETTING_KEYS.lanKeys, KEYS);
  const inherited = newDb();
  inherited.run('INSERT INTO local_setting VALUES (?, ?)', [SETTING_KEYS.lanKeys, KEYS]);

  for (const db of [written, inherited]) {
    expect(readSetting(db, SETTING_KEYS.lanKeys)).toBe(KEYS);
    expect(JSON.stringify(db.all('SELECT * FROM local_setting'))).not.toContain('s3cret');
    expect(readSetting(db, SETTING_KEYS.lanKeys)).toBe(KEYS);
  }
});

it('has no LAN keys when another device sealed them', async () => {
  const db = newDb();
  writeSetting(db, SETTING_KEYS.lanKeys, KEYS);
  await loadAtRestKey(memoryKeyStore());
  expect(readSetting(db, SETTING_KEYS.lanKeys)).toBeNull();
});
