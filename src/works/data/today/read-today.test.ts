/*
 * Checks what is read for today from the phone's database: the block and the route, as a work is
 * closed, the phone changes hands or the day turns. Each test opens its own phone and pulls before
 * it reads.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { openPhoneWithCloud, PORTO, type PhoneWithCloud } from '../technician-fixture';
import { readToday } from './read-today';

let phone: PhoneWithCloud;
beforeEach(() => {
  // Fakes the date alone, so real timers keep running. It is 09:00 in Rome.
  vi.useFakeTimers({ now: Date.parse('2026-03-06T08:00:00.000Z'), toFake: ['Date'] });
  for (const level of ['info', 'warn'] as const) vi.spyOn(log, level).mockReturnValue();
});
afterEach(() => void vi.useRealTimers());

const today = (now = new Date()) =>
  readToday(phone.db, { locationId: PORTO, userId: phone.active.userId }, 'Europe/Rome', now);

it('lets a technician go on who closed what was overdue, also without a network', async () => {
  phone = openPhoneWithCloud('irene');
  await phone.pull();
  expect(today().overdue).toMatchObject({ blocked: true, works: [{ work: { id: 'int-scaduto' } }] });
  // Nothing is sent after this gesture, so the block is lifted by what the phone itself has
  // stored.
  phone.gestures.changeStatus({ workId: 'int-scaduto', status: 'done' });
  expect(today().overdue).toMatchObject({ blocked: false, works: [] });
});

it('keeps somebody’s works, and what blocks them, from the colleague who takes the phone over', async () => {
  phone = openPhoneWithCloud('bruno');
  await phone.pull();
  phone.active.userId = 'irene';
  await phone.pull();
  // No pull follows for `bruno`, so this reads what the pull for `irene` left of his works:
  // nothing.
  phone.active.userId = 'bruno';
  expect(today()).toMatchObject({ overdue: { blocked: false, works: [] }, route: [] });
});

it('shows the works of a new day to whoever left the page open overnight', async () => {
  phone = openPhoneWithCloud('bruno');
  await phone.pull();
  const stops = (now: string) => today(new Date(now)).route.map(({ work }) => work.plannedStartAt!.slice(0, 10));
  expect(new Set(stops('2026-03-06T08:00:00.000Z'))).toEqual(new Set(['2026-03-06']));
  // Nothing is pulled between the two readings: the works of the 7th were already on the phone,
  // and `now` alone picks the day.
  expect(new Set(stops('2026-03-07T05:00:00.000Z'))).toEqual(new Set(['2026-03-07']));
});
