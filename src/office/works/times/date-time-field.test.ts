import { expect, test } from 'vitest';
import { fromDateTimeLocalValue, toDateTimeLocalValue } from './date-time-field';

test('a field shows and takes the time of this device', () => {
  const instant = new Date(2026, 2, 7, 20, 30);
  expect(toDateTimeLocalValue(instant.toISOString())).toBe('2026-03-07T20:30');
  expect(fromDateTimeLocalValue('2026-03-07T20:30')).toBe(instant.toISOString());
});

test('an empty or unreadable field is no time', () => {
  expect([null, '', 'domani'].map(toDateTimeLocalValue)).toEqual(['', '', '']);
  expect(['', 'domani', '2026-02-30T10:00'].map(fromDateTimeLocalValue)).toEqual([null, null, null]);
});
