import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../../platform/log';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { hoursOf, ownHoursOf } from './own-hours';

beforeEach(() => void vi.spyOn(log, 'info').mockReturnValue());

it('records a technician’s own hours beside a colleague’s, and corrects only those', async () => {
  const phone = openPhoneWithCloud();
  await phone.pull();
  const workId = 'int-in-due';
  const own = () => ownHoursOf(phone.onPhone(workId), 'dip-bruno');
  expect(ownHoursOf(phone.onPhone(workId), undefined)?.staffMemberId).toBe('dip-anna');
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

it('keeps the seconds of hours that nobody touched', () => {
  const segment = { startAt: '2026-03-06T08:00:20.000Z', endAt: '2026-03-06T22:10:40.000Z' } as never;
  const start = { day: '2026-03-06', minutes: 540 };
  const until = (day: string, minutes: number) => hoursOf({ start, end: { day, minutes } }, segment, 'Europe/Rome');
  expect(until('2026-03-06', 1385)).toEqual({ startAt: '2026-03-06T08:00:20.000Z', endAt: '2026-03-06T22:05:00.000Z' });
  expect(until('2026-03-06', 540)).toBeNull();
  expect(until('2026-03-07', 60)?.endAt).toBe('2026-03-07T00:00:00.000Z');
});
