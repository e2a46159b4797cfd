import { expect, test } from 'vitest';
import { addMinutesToLocal, minutesBetweenLocal, proposeWorkEnd } from './local-minutes';

test.each([
  ['2024-03-31T23:30', 120, '2024-04-01T01:30'],
  // The clocks move on at 02:00 of this night, but a plan is made on paper.
  ['2024-03-31T01:30', 120, '2024-03-31T03:30'],
  ['2025-01-01T00:10', -20, '2024-12-31T23:50'],
  ['2023-02-29T10:00', 60, null],
  ['2024-02-29 10:00', 60, null],
  ['2024-02-29T10:00:00', 60, null],
  ['0020-02-28T10:00', 60, null],
  ['9999-12-31T23:30', 60, null],
])('%s and %i minutes: %s', (local, minutes, result) => {
  expect(addMinutesToLocal(local, minutes)).toBe(result);
});

test('a work is proposed to last two hours', () => {
  expect(proposeWorkEnd('2024-02-29T10:00')).toBe('2024-02-29T12:00');
});

test('minutes count backwards too, but not from a text that is no time', () => {
  expect(minutesBetweenLocal('2024-02-29T10:00', '2024-02-29T09:15')).toBe(-45);
  expect(minutesBetweenLocal('', '2024-02-29T09:15')).toBeNull();
});
