import { expect, test } from 'vitest';
import { isActiveAt, overlaps, type Schedule } from './schedules';

const lunch = { timeRange: { start: '12:00', end: '15:00' } };
const night = { timeRange: { start: '22:00', end: '02:00' } };
const summer = { dateRange: { from: '2026-06-01', to: '2026-08-31' } };

// Local times of Rome in summer; 4 July 2026 is a Saturday.
test.each<[schedule: Schedule, time: string, active: boolean]>([
  [null, '2026-07-04T09:00', true],
  [[], '2026-07-04T09:00', false],
  [[{}], '2026-07-04T09:00', true],
  [[{ daysOfWeek: [] }], '2026-07-04T09:00', false],
  [[lunch], '2026-07-04T11:59', false],
  [[lunch], '2026-07-04T15:00:59', true],
  [[lunch], '2026-07-04T15:01', false],
  [[lunch, night], '2026-07-04T23:00', true],
  // After midnight it is the new day's weekday that counts.
  [[{ ...night, daysOfWeek: [6] }], '2026-07-04T01:00', true],
  [[{ ...night, daysOfWeek: [5] }], '2026-07-04T01:00', false],
  [[summer], '2026-06-01T00:00', true],
  [[summer], '2026-08-31T23:59', true],
  [[summer], '2026-05-31T23:59', false],
  [[{ daysOfWeek: null, timeRange: null, dateRange: { from: '2026-06-01', to: null } }], '2030-01-01T12:00', true],
])('%j at %s: %s', (schedule, time, active) => {
  const offset = time < '2030' ? '+02:00' : '+01:00';
  expect(isActiveAt(schedule, new Date(time + offset), 'Europe/Rome')).toBe(active);
});

test.each<[a: Schedule, b: Schedule, overlap: boolean]>([
  [null, [], true],
  [[], [{}], false],
  [[night], [{ timeRange: { start: '01:00', end: '03:00' } }], true],
  [[night], [lunch], false],
  [[{ daysOfWeek: [1] }], [{ daysOfWeek: [2] }], false],
  [[{ daysOfWeek: [1], ...lunch }], [summer], true],
  [[summer], [{ dateRange: { from: '2026-08-31' } }], true],
  [[summer], [{ dateRange: { to: '2026-05-31' } }], false],
])('%j and %j overlap: %s', (a, b, overlap) => {
  expect(overlaps(a, b)).toBe(overlap);
  expect(overlaps(b, a)).toBe(overlap);
});
