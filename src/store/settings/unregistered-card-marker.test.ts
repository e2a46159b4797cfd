import { expect, it } from 'vitest';
import { openTillDb } from '../db/open-till';
import { SETTING_KEYS } from './setting-keys';
import { clearSetting, readSetting } from './settings';
import { ensureUnregisteredCardMarker, lowerUnregisteredCardMarker } from './unregistered-card-marker';

it('never stands past a charge still to come', () => {
  const db = openTillDb(':memory:');
  const marker = () => readSetting(db, SETTING_KEYS.unregisteredCardAfterRowid);
  const charge = (rowid: number) =>
    db.run(
      `INSERT INTO card_tx (rowid, id, pos_id, kind, amount_cents, state, started_at, updated_at)
        VALUES (?, ?, 'pos', 'payment', 100, 'approved', '', '')`,
      [rowid, `tx${rowid}`],
    );

  clearSetting(db, SETTING_KEYS.unregisteredCardAfterRowid);
  ensureUnregisteredCardMarker(db);
  expect(marker()).toBe('0');

  db.run(`UPDATE local_setting SET value = '9'`);
  ensureUnregisteredCardMarker(db);
  charge(4);
  charge(12);
  lowerUnregisteredCardMarker(db);
  expect(marker()).toBe('9');

  db.run('DELETE FROM card_tx WHERE rowid = 12');
  lowerUnregisteredCardMarker(db);
  expect(marker()).toBe('4');

  db.run('DELETE FROM card_tx');
  lowerUnregisteredCardMarker(db);
  expect(marker()).toBe('0');
});
