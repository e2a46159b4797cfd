import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import type { LocalNotice, NotificationService } from '../../../platform/notifications/notification-service';
import type { LocalDb } from '../../../store/local-db';
import { asLocationId, asUserId } from '../../../store/permissions/ids';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { attachServerContactRecorder, houseNow, noteServerDate } from '../../../store/server-clock';
import { saveMyStaffMemberId } from '../../../store/settings/operator';
import { readSetting, writeSetting } from '../../../store/settings/settings';
import { patchFieldWork } from '../store/field-works';
import { openPhoneWithCloud, PORTO, type PhoneWithCloud } from '../technician-fixture';
import { followWithReminders } from './reminder-loop';
import { readReminders, scheduleReminders } from './sync-local-reminders';

const scheduled = vi.hoisted(() => new Map<string, LocalNotice>());
const calls = vi.hoisted(() => [] as string[]);
vi.mock('../../../platform/notifications', () => ({
  notificationService: {
    permissionGranted: async () => true,
    async schedule(notice) {
      calls.push(`schedule ${notice.id}`);
      scheduled.set(notice.id!, notice);
      return notice.id!;
    },
    async cancel(id) {
      calls.push(`cancel ${id}`);
      scheduled.delete(id);
    },
    listScheduled: async () => [...scheduled].map(([id, { data }]) => ({ id, data: data ?? {} })),
  } satisfies Partial<NotificationService>,
}));

const BRUNO = { locationId: PORTO, userId: 'bruno' };

function openPhone() {
  const phone = openPhoneWithCloud('bruno');
  for (const locationId of [PORTO, 'boccadasse']) {
    writeActivePermissions(phone.db, locationId, ['workSelf.read'], '2026-03-06T04:00:00.000Z');
  }
  return phone;
}

const syncReminders = ({ db }: PhoneWithCloud, person: Partial<typeof BRUNO> = {}) =>
  scheduleReminders(readReminders(db, { ...BRUNO, ...person }, houseNow()));

beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-03-06T04:00:00.000Z') });
  scheduled.clear();
});
afterEach(() => void vi.useRealTimers());

it('keeps the device’s reminders in step with its works, and other notices alone', async () => {
  const phone = openPhone();
  await phone.pull();
  const sync = (locationId = PORTO) => syncReminders(phone, { locationId });
  const changes = async (locationId?: string) => {
    calls.length = 0;
    await sync(locationId);
    return calls;
  };
  scheduled.set('altro', { title: '', body: '', at: new Date() });
  await sync();
  expect(scheduled.get('start:int-spine')).toMatchObject({
    title: 'Alle 11:30',
    at: new Date('2026-03-06T09:30:00.000Z'),
    data: { kind: 'workReminder', locationId: PORTO, workId: 'int-spine' },
  });
  expect(await changes()).toEqual([]);

  patchFieldWork(phone.db, 'int-spine', (work) => ({ ...work, plannedStartAt: '2026-03-06T11:30:00.000Z' }));
  expect(await changes()).toEqual(['cancel start:int-spine', 'schedule start:int-spine']);

  await changes('boccadasse');
  expect([...scheduled.keys()]).toEqual(['altro']);
});

it('takes back no reminder that the device is late with, unless it has become pointless', async () => {
  const phone = openPhone();
  await phone.pull();
  const sync = () => syncReminders(phone);
  await sync();
  vi.setSystemTime('2026-03-06T09:35:00.000Z');
  await sync();
  expect([...scheduled.keys()]).toContain('start:int-spine');
  phone.gestures.changeStatus({ workId: 'int-spine', status: 'canceled' });
  await sync();
  expect([...scheduled.keys()]).not.toContain('start:int-spine');
});

it('reminds nobody of the works of whoever had the device before', async () => {
  const phone = openPhone();
  await phone.pull();
  const reminders = async (atWork: Partial<typeof BRUNO>) => {
    await syncReminders(phone, atWork);
    return scheduled.size;
  };
  expect(await reminders({})).toBeGreaterThan(0);
  writeActivePermissions(phone.db, PORTO, [], '2026-03-06T04:00:00.000Z');
  expect(await reminders({})).toBe(0);
  writeActivePermissions(phone.db, PORTO, ['workSelf.read'], '2026-03-06T04:00:00.000Z');
  expect(await reminders({})).toBeGreaterThan(0);
  // She has works of her own, and no network to get them.
  saveMyStaffMemberId(phone.db, asUserId('irene'), asLocationId(PORTO), 'irene');
  expect(await reminders({ userId: 'irene' })).toBe(0);
});

it('plans once for a burst of changes, and never twice at a time, even where the till has moved', async () => {
  const warn = vi.spyOn(log, 'warn').mockReturnValue();
  const passes: string[] = [];
  const pass = (name: string) => async () => {
    passes.push(name);
    await new Promise((done) => setTimeout(done, 5000));
    passes.push(`${name} over`);
    throw new Error('odd row');
  };
  const { db } = openPhone();
  const change = (key: string) => writeSetting(db, key, String(passes.length));
  const read = (stored: LocalDb) => readSetting(stored, 'a');
  const leave = followWithReminders(db, read, pass('porto'));
  await vi.advanceTimersByTimeAsync(900);
  change('a');
  expect(passes).toEqual([]);
  await vi.advanceTimersByTimeAsync(1000);
  change('b');
  await vi.advanceTimersByTimeAsync(1000);
  leave();
  const stop = followWithReminders(db, read, pass('boccadasse'));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(passes).toEqual(['porto', 'porto over', 'boccadasse', 'boccadasse over']);
  expect(warn).toHaveBeenCalledTimes(2);
  stop();
});

it('rings at the house’s hour on a phone whose clock is wrong, also once that was set right', async () => {
  const phone = openPhone();
  await phone.pull();
  await syncReminders(phone);
  const known = scheduled.size;
  const detach = attachServerContactRecorder(phone.db);
  vi.setSystemTime('2026-04-01T04:00:00.000Z');
  await syncReminders(phone);
  // Nobody has told the phone yet that it isn't April.
  expect(scheduled.size).toBe(known);
  noteServerDate('Fri, 06 Mar 2026 04:00:00 GMT');
  vi.setSystemTime('2026-03-06T01:00:00.000Z');
  await syncReminders(phone);
  const rings = () => scheduled.get('start:int-spine')?.at.toISOString();
  expect(rings()).toBe('2026-03-06T06:30:00.000Z');
  vi.setSystemTime('2026-03-06T04:00:00.000Z');
  await syncReminders(phone);
  expect(rings()).toBe('2026-03-06T09:30:00.000Z');
  detach();
});
