import { expect, test } from 'vitest';
import { applyWorkLogChip, workLogDefaults } from './work-log';

const planned = { start: '2026-03-07T22:00', end: '2026-03-08T00:30' };
const plannedHours = { date: '2026-03-07', start: '22:00', endDate: '2026-03-08', end: '00:30' };
const lastHour = { date: '2025-12-31', start: '23:20', endDate: '2026-01-01', end: '00:20' };

test.each([
  ['the planned hours', planned.start, planned.end, plannedHours],
  ['the last hour without a plan', null, null, lastHour],
  ['the last hour when the plan has no length', planned.start, planned.start, lastHour],
  ['the last hour when the plan is unreadable', '7 marzo', planned.end, lastHour],
])('a log starts from %s', (_, plannedStart, plannedEnd, window) => {
  const nowLocal = '2026-01-01T00:20';
  expect(workLogDefaults({ plannedStart, plannedEnd, nowLocal, employeeId: 'anna' })).toEqual({
    ...window,
    employeeId: 'anna',
  });
});

test('a clock that can’t be read gives no hour', () => {
  expect(workLogDefaults({ plannedStart: null, plannedEnd: null, nowLocal: '', employeeId: 'anna' })).toBeNull();
});

const draft = { date: '2026-03-07', start: '21:00', endDate: '2026-03-07', end: '23:45', employeeId: 'anna' };

test.each([
  ['+30m', planned, { endDate: '2026-03-08', end: '00:15' }],
  ['full_slot', planned, plannedHours],
  ['full_slot', undefined, {}],
  ['full_slot', { start: planned.end, end: planned.start }, {}],
] as const)('%s with the plan %o changes %o', (chip, slot, change) => {
  expect(applyWorkLogChip(chip, draft, slot)).toEqual({ ...draft, ...change });
});

test('an end that somebody is still typing stays', () => {
  expect(applyWorkLogChip('+1h', { ...draft, end: '2' }, null).end).toBe('2');
});
