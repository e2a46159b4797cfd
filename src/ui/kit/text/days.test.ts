import { expect, test } from 'vitest';
import { dayAndMonth, dayInZone, dayLabel, deadlineBadge } from './days';

test.each([
  ['2026-03-07', '7 mar', '07/03'],
  ['2026-12-25T20:30:00+01:00', '25 dic', '25/12'],
  ['07/03/2026', '07/03/2026', '07/03/2026'],
  ['', '', ''],
])('%s reads %s and %s', (text, label, numbers) => {
  expect(dayLabel(text)).toBe(label);
  expect(dayAndMonth(text)).toBe(numbers);
});

test('a month that does not exist is left alone', () => {
  expect(dayLabel('2026-13-01')).toBe('2026-13-01');
});

test('New Year comes at each place in its own time', () => {
  const justAfterMidnight = Date.parse('2026-01-01T00:10:00Z');
  expect(dayInZone(justAfterMidnight, 'Europe/Rome')).toBe('2026-01-01');
  expect(dayInZone(justAfterMidnight, 'America/New_York')).toBe('2025-12-31');
  expect(() => dayInZone(justAfterMidnight, 'Europe/Atlantide')).toThrow();
});

test.each([
  ['2026-03-31', false],
  ['2026-04-10', false],
  ['2026-04-11', true],
  ['2026-05-02', true],
])('on %s an invoice due by 15 April is urgent: %s', (today, urgent) => {
  expect(deadlineBadge('2026-04-15', today)).toEqual({ text: 'entro il 15/04', urgent });
});
