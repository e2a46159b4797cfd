import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { NotificationService } from '../../platform/notifications/notification-service';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { forgetDevice, restartAfterForget, type DeviceToForget } from './forget-device';

const left = vi.hoisted(() => new Set<string>());
vi.mock('../../platform/notifications/index', () => ({
  notificationService: {
    listScheduled: async () => [{ id: 'reminder', data: {} }],
    cancel: async (id) => void left.delete(id),
    dismissShown: async () => void left.delete('shown'),
  } satisfies Partial<NotificationService>,
}));
vi.mock('../../platform/documents', () => ({
  clearCaches: async () => void left.delete('camera'),
  deleteFolder: async (name: string) => void left.delete(name),
}));

let db: LocalDb;
let steps: string[];
let device: DeviceToForget;

beforeEach(() => {
  vi.spyOn(log, 'warn').mockReturnValue();
  db = openTillDb(':memory:');
  db.exec(`
    INSERT INTO work_order (id, location_id, channel, people, status, local_updated_at, created_at)
      VALUES ('order', 'porto', 'dine_in', 2, 'open', '', '');
    INSERT INTO work_order_item (id, order_id, type, status, name, unit_price_cents, quantity, vat_rate_basis_points, sort_index)
      VALUES ('line', 'order', 'product', 'new', 'Pansoti', 1200, 1, 1000, 0);
    INSERT INTO till_account_permission VALUES ('luca', 'porto', '["order.write"]', '');
    INSERT INTO local_setting VALUES ('terminalId', 'bar');
  `);
  steps = [];
  device = {
    db,
    engine: { start: () => void steps.push('engine on'), stop: () => void steps.push('engine off') },
    engineRunning: true,
    cardBusy: () => false,
    forgetAccounts: () => void steps.push('accounts'),
    resetToken: async () => void steps.push('token'),
  };
});

function rows(): Record<string, number> {
  const tables = db.all<{ name: string }>(
    `SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite_%'`,
  );
  const counts = tables.map(({ name }) => [name, db.all<{ n: number }>(`SELECT COUNT(*) AS n FROM ${name}`)[0]!.n]);
  return Object.fromEntries(counts.filter(([, n]) => n !== 0));
}

it('leaves every table in its place and nothing in it', async () => {
  expect(await forgetDevice(device)).toBe('done');
  expect(rows()).toEqual({});
  expect(steps).toEqual(['engine off', 'accounts', 'token']);
});

it('leaves nobody readable in the file of a till that is sold', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'sold-till-'));
  const file = openTillDb('till.sqlite', folder);
  file.transaction(() => {
    for (let row = 0; row < 3000; row++) file.run('INSERT INTO local_setting VALUES (?, ?)', [`${row}`, 'Ada Parodi']);
  });
  const readable = () => readdirSync(folder).some((name) => readFileSync(join(folder, name)).includes('Ada Parodi'));
  expect(readable()).toBe(true);
  expect(await forgetDevice({ ...device, db: file })).toBe('done');
  expect(readable()).toBe(false);
  file.close();
  rmSync(folder, { recursive: true });
});

it('has forgotten the device also where the file cannot be tidied', async () => {
  const exec = (sql: string) => {
    if (sql === 'VACUUM') throw new Error('disk full');
    db.exec(sql);
  };
  expect(await forgetDevice({ ...device, db: { ...db, exec } })).toBe('done');
  expect(rows()).toEqual({});
});

it('leaves neither pictures nor reminders with a customer’s name', async () => {
  for (const trace of ['field-media', 'camera', 'reminder', 'shown']) left.add(trace);
  await forgetDevice(device);
  expect([...left]).toEqual([]);
});

it('does nothing while a card payment is under way', async () => {
  const before = rows();
  expect(await forgetDevice({ ...device, cardBusy: () => true })).toBe('cardBusy');
  expect([rows(), steps]).toEqual([before, []]);
});

it.each([true, false])('keeps data and accounts when the wipe fails, with the engine running: %s', async (running) => {
  db.exec(`CREATE TRIGGER no_wipe BEFORE DELETE ON local_setting BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
  const before = rows();
  await expect(forgetDevice({ ...device, engineRunning: running })).rejects.toThrow('disk full');
  expect(rows()).toEqual(before);
  expect(steps).toEqual(running ? ['engine off', 'engine on'] : ['engine off']);
});

it('lets nobody be held back by a device id that stays', async () => {
  const locked = new Error('key store locked');
  expect(await forgetDevice({ ...device, resetToken: () => Promise.reject(locked) })).toBe('done');
  expect(log.warn).toHaveBeenCalledWith('uscita: token del dispositivo non rinnovato', 'key store locked');
});

it('goes on in the same process, with the settings that a till needs, when the app cannot restart', async () => {
  const stuck = new Error('no update client');
  const reason = await new Promise((done) => restartAfterForget(db, () => Promise.reject(stuck), done));
  expect(reason).toBe(stuck);
  expect(rows()).toEqual({ local_setting: 1 });
});
