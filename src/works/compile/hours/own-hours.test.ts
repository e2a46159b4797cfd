import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { hoursOf, isAskedForHours, minutesOf, ownHoursOf, windowOf } from './own-hours';

beforeEach(() => void vi.spyOn(log, 'info').mockReturnValue());

it('records a technician’s own hours beside a colleague’s, and corrects only those', async () => {
  const phone = openPhoneWithCloud();
  await phone.pull();
  const workId = 'int-in-due';
  const own = () => ownHoursOf(phone.onPhone(workId), 'dip-bruno').at(-1);
  expect(ownHoursOf(phone.onPhone(workId), undefined).at(-1)?.staffMemberId).toBe('dip-anna');
  expect(own()).toBeUndefined();

  const [day] = phone.onPhone(workId).plannedStartAt!.split('T');
  const at = (clock: string) => `${day}T${clock}.000Z`;
  function confirm(start: string, end: string): void {
    const input = { step: 'hours', startAt: at(start), endAt: at(end), segmentId: own()?.id ?? null } as const;
    runCompileGestures(phone.gestures, workId, compileGestures(phone.onPhone(workId), input));
  }
  confirm('08:00:20', '09:00:00');
  confirm('08:00:20', '09:30:00');
  confirm('09:30:00', '09:30:00');
  await phone.sendAllThereIs();

  expect(phone.stuck()).toEqual([]);
  const { segments, lines } = await phone.inCloud(workId);
  expect(segments).toHaveLength(2);
  expect(segments.find(({ staffMemberId }) => staffMemberId === 'dip-bruno')).toMatchObject({
    startAt: at('08:00:20'),
    endAt: at('09:30:00'),
  });
  // What the office bills, with the colleague's two hours.
  expect(lines.find(({ hourly }) => hourly)?.resolvedQuantity).toBe('3.49');
});

it.each([
  ['whose colleague has told theirs', 'second', ['first 6'], true],
  ['who has told theirs', 'second', ['first 6', 'second 6'], false],
  ['who has told only the day before', 'second', ['second 5'], true],
  ['whose hours the cloud hasn’t heard of yet', 'second', ['first 6', ' 6'], false],
  ['where nobody has told any', 'second', [], false],
  ['who isn’t to do it', 'office', ['first 6'], false],
  ['who isn’t on the staff', null, ['first 6'], false],
  ['whom the phone doesn’t know yet', undefined, ['first 5'], false],
])('knows whether to ask somebody for hours %s', (_who, staffMemberId, told, isAsked) => {
  const segments = told.map((hours) => {
    const [id, day] = hours.split(' ') as [string, string];
    const [startAt, endAt] = [`2026-03-0${day}T08:00:00.000Z`, `2026-03-0${day}T09:00:00.000Z`];
    return { id, workId: '', staffMemberId: id, startAt, endAt, note: null, workProductId: null };
  });
  const ask = (status: 'scheduled' | 'done') =>
    isAskedForHours(
      { assignedStaffIds: ['first', 'second'], segments, status },
      staffMemberId,
      'Europe/Rome',
      new Date('2026-03-06T16:00:00.000Z'),
    );
  expect([ask('scheduled'), ask('done')]).toEqual([isAsked, false]);
});

it('keeps the seconds of hours that nobody touched', () => {
  const segment = { startAt: '2026-03-06T08:00:20.000Z', endAt: '2026-03-06T22:10:40.000Z' };
  const start = { day: '2026-03-06', minutes: 540 };
  const until = (day: string, minutes: number) => hoursOf({ start, end: { day, minutes } }, segment, 'Europe/Rome');
  expect(until('2026-03-06', 1385)).toEqual({ startAt: '2026-03-06T08:00:20.000Z', endAt: '2026-03-06T22:05:00.000Z' });
  expect(until('2026-03-06', 540)).toBeNull();
  expect(until('2026-03-07', 60)?.endAt).toBe('2026-03-07T00:00:00.000Z');
});

it.each([
  ['a night that is an hour longer', '2026-10-24T20:00:00.000Z', '2026-10-25T05:00:00.000Z', 9 * 60],
  ['a night that is an hour shorter', '2026-03-28T21:00:00.000Z', '2026-03-29T04:00:00.000Z', 7 * 60],
  ['the hour that comes twice', '2026-10-25T00:30:00.000Z', '2026-10-25T01:30:00.000Z', 60],
])('counts %s as long as it was', (_what, startAt, endAt, minutes) => {
  const hours = hoursOf(windowOf({ startAt, endAt }, 'Europe/Rome')!, { startAt, endAt }, 'Europe/Rome');
  expect([hours, minutesOf(hours!)]).toEqual([{ startAt, endAt }, minutes]);
});

it('takes no hours that begin in the hour that is skipped and end before it is over', () => {
  const opened = { startAt: '2026-03-28T08:00:00.000Z', endAt: '2026-03-28T09:00:00.000Z' };
  const at = (minutes: number) => ({ day: '2026-03-29', minutes });
  expect(hoursOf({ start: at(150), end: at(195) }, opened, 'Europe/Rome')).toBeNull();
});
