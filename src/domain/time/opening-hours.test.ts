import { expect, test } from 'vitest';
import { openingHoursFromDays, openStatus, validateOpeningHours, type OpeningHours } from './opening-hours';

const range = (text: string) => {
  const [start, end] = text.split('-');
  return { start: start!, end: end! };
};
const hours = (days: Record<string, string>): OpeningHours => ({
  days: Object.fromEntries(Object.entries(days).map(([day, ranges]) => [day, ranges.split(' ').map(range)])),
});
const everyDay = (ranges: string) => hours(Object.fromEntries([1, 2, 3, 4, 5, 6, 7].map((day) => [day, ranges])));

test('valid hours come back without empty days and foreign fields', () => {
  const input = { days: { 1: [], 2: [{ ...range('15:00-18:00'), note: 'bar' }, range('12:00-15:00')] }, version: 1 };
  expect(validateOpeningHours(input)).toEqual({ ok: true, value: hours({ 2: '15:00-18:00 12:00-15:00' }) });
});

test.each<[input: unknown, rule: string, day?: number]>([
  [null, 'invalid-shape'],
  [{ days: [] }, 'invalid-shape'],
  [{ days: { 8: [] } }, 'invalid-day', 8],
  [{ days: { 0: [] } }, 'invalid-day'],
  [{ days: { mon: [] } }, 'invalid-day'],
  [{ days: { 1: null } }, 'invalid-range-shape', 1],
  [{ days: { 1: [{ start: '09:00' }] } }, 'invalid-range-shape', 1],
  [{ days: { 1: [range('09:00-10:00'), range('11:00-12:00'), range('13:00-14:00'), 'x'] } }, 'too-many-ranges', 1],
  [hours({ 1: '9:00-10:00' }), 'invalid-time-format', 1],
  [hours({ 1: '09:00-24:00' }), 'invalid-time-format', 1],
  [hours({ 1: '09:00-09:00' }), 'empty-range', 1],
  // The hours after midnight belong to Monday's evening, as the early ones do.
  [hours({ 1: '22:00-02:00 01:00-03:00' }), 'overlapping-ranges', 1],
])('%j breaks %s', (input, rule, day) => {
  expect(validateOpeningHours(input)).toEqual({ ok: false, rule, day });
});

test('a day list from the cloud keeps only the days that have hours', () => {
  const days = [
    { day: 1, ranges: [] },
    { day: 5, ranges: [range('18:00-02:00')] },
  ];
  expect(openingHoursFromDays(days)).toEqual(hours({ 5: '18:00-02:00' }));
});

// Local times of Rome in winter; 5 January 2026 is a Monday.
test.each<[hours: OpeningHours, at: string, closesAt: string | null]>([
  [hours({ 1: '12:00-15:00 15:00-18:00' }), '2026-01-05T13:00', '2026-01-05T18:00'],
  [hours({ 1: '08:00-09:00' }), '2026-01-05T08:59:30', '2026-01-05T09:00'],
  [hours({ 5: '22:00-02:00' }), '2026-01-10T01:30', '2026-01-10T02:00'],
  [hours({ 7: '18:00-23:59', 1: '00:00-02:00' }), '2026-01-04T23:59', '2026-01-05T02:00'],
  [everyDay('00:00-23:59'), '2026-01-05T13:00', null],
])('%j at %s: open until %s', (openingHours, at, closesAt) => {
  expect(openStatus(openingHours, new Date(`${at}+01:00`), 'Europe/Rome')).toEqual({
    open: true,
    closesAt: closesAt && new Date(`${closesAt}+01:00`),
  });
});

test.each<[hours: OpeningHours, at: string, opensAt: { day: number; time: string } | null]>([
  [hours({ 5: '22:00-02:00' }), '2026-01-09T21:00', { day: 5, time: '22:00' }],
  [hours({ 1: '08:00-09:00' }), '2026-01-05T09:00', { day: 1, time: '08:00' }],
  [hours({ 1: '19:00-23:00 12:00-15:00' }), '2026-01-04T12:00', { day: 1, time: '12:00' }],
  [hours({}), '2026-01-05T09:00', null],
])('%j at %s: closed until %j', (openingHours, at, opensAt) => {
  expect(openStatus(openingHours, new Date(`${at}+01:00`), 'Europe/Rome')).toEqual({ open: false, opensAt });
});
