import { expect, it } from 'vitest';
import { openTillDb } from '../db/open-till';
import { SETTING_KEYS } from './setting-keys';
import { clearSetting, readSetting } from './settings';
import {
  ensureUnregisteredCardMarker,
  lowerUnregisteredCardMarker,
  raiseUnregisteredCardMarker,
} from './unregistered-card-marker';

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

it('passes what is over, and stands still before the first charge that isn’t', () => {
  const db = openTillDb(':memory:');
  const states = ['declined', 'approved', 'approved', 'aborted'];
  for (const [place, state] of states.entries()) {
    db.run(
      `INSERT INTO card_tx (id, pos_id, kind, order_id, amount_cents, state, started_at, updated_at)
        VALUES (?, 'pos', 'payment', 'order', 100, ?, '', '')`,
      [`tx${place + 1}`, state],
    );
  }
  const pay = (id: string, syncedAt: string | null) =>
    db.run(
      `INSERT INTO local_payment (id, order_id, location_id, amount_cents, method, emission_type, synced_at, created_at)
        VALUES (?, 'order', 'here', 100, 'card', 'receipt', ?, '')`,
      [id, syncedAt],
    );
  const raised = () => {
    raiseUnregisteredCardMarker(db);
    return readSetting(db, SETTING_KEYS.unregisteredCardAfterRowid);
  };
  pay('tx2', '2026-03-01');
  pay('tx3', null);
  expect(raised()).toBe('2');
  db.run(`UPDATE local_payment SET synced_at = '2026-03-01'`);
  expect(raised()).toBe('4');
});
