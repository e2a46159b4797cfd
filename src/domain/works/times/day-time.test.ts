import { expect, it } from 'vitest';
import { minuteOfDay } from '../../time/schedules';
import {
  addMinutes,
  defaultHoursWindow,
  defaultWindow,
  startHoursAt,
  wallDiffMinutes,
  wallKey,
  wallLabel,
  wallOfInstant,
  wallToInstant,
} from './day-time';

const ROME = 'Europe/Rome';
/** The clocks of Rome show an hour more. */
const at = (clock: string) => `2026-03-06T${clock}:59.000Z`;

it.each([
  ['09:00', '2026-03-06T11:00', '2026-03-06T12:00'],
  ['09:59', '2026-03-06T11:00', '2026-03-06T12:00'],
  ['21:10', '2026-03-06T23:00', '2026-03-07T00:00'],
  ['22:30', '2026-03-07T00:00', '2026-03-07T01:00'],
])('proposes the next full hour for a new work (%s UTC)', (clock, start, end) => {
  const window = defaultWindow(at(clock), ROME);
  expect([wallKey(window.start), wallKey(window.end)]).toEqual([start, end]);
});

it.each([
  ['13:37', '2026-03-06T13:30', '2026-03-06T14:30'],
  ['23:32', '2026-03-06T23:30', '2026-03-07T00:30'],
])('proposes the last hour for hours that were worked (%s UTC)', (clock, start, end) => {
  const window = defaultHoursWindow(at(clock), ROME);
  expect([wallKey(window.start), wallKey(window.end)]).toEqual([start, end]);
});

it('counts minutes as the clocks show them', () => {
  const half = { day: '2026-03-29', minutes: 30 };
  expect(addMinutes(half, -45)).toEqual({ day: '2026-03-28', minutes: 1425 });
  expect(addMinutes(half, 1440)).toEqual({ day: '2026-03-30', minutes: 30 });
  // The clocks go forward at two.
  expect(wallDiffMinutes({ ...half, minutes: 60 }, { ...half, minutes: 240 })).toBe(180);
  expect(wallLabel({ day: '2026-03-29', minutes: 555 })).toBe('dom 29 mar, 09:15');
});

it.each([
  ['worked the day before', '06T08:00', '2026-03-05T08:00', '2026-03-05T09:00'],
  ['begun earlier the day before', '06T08:00', '2026-03-05T07:00', '2026-03-05T09:00'],
  ['begun at another hour', '06T08:00', '2026-03-06T07:00', '2026-03-06T09:00'],
  ['begun before midnight', '06T00:15', '2026-03-05T23:45', '2026-03-06T09:00'],
  ['begun late on the same day', '06T00:15', '2026-03-06T20:00', '2026-03-06T09:00'],
  ['ended, which was told first', '06T10:00', '2026-03-05T08:00', '2026-03-06T09:00'],
  ['worked, on the second of two days', '05T14:00', '2026-03-06T08:00', '2026-03-06T09:00'],
  ['worked, which nobody had proposed', '06T09:00', '2026-03-05T08:00', '2026-03-05T09:00'],
])('ends hours on the day on which they were %s', (_what, opened, moved, end) => {
  const on = (text: string) => ({ day: text.slice(0, 10), minutes: minuteOfDay(text.slice(11)) });
  const window = { start: on(`2026-03-${opened}`), end: on('2026-03-06T09:00') };
  expect(startHoursAt(window, on(moved))).toEqual({ start: on(moved), end: on(end) });
});

it('turns into an instant and back', () => {
  const time = { day: '2026-07-01', minutes: 555 };
  expect(wallToInstant(time, ROME)).toBe('2026-07-01T07:15:00.000Z');
  expect(wallOfInstant('2026-07-01T07:15:59.000Z', ROME)).toEqual(time);
  expect(wallOfInstant('', ROME)).toBeNull();
});
