import { expect, it } from 'vitest';
import { addDays, addMonths, monthGrid, weekDays } from './calendar-days';
import { clockOfInstant, dayOfInstant, daysAround } from './days-in-zone';

it.each([
  ['2024-02-28', 1, '2024-02-29'],
  ['2024-03-01', -1, '2024-02-29'],
  ['2023-12-31', 1, '2024-01-01'],
])('counts %s and %i days as %s', (day, days, other) => {
  expect(addDays(day, days)).toBe(other);
});

it.each([
  ['2024-01-31', 1, '2024-02-29'],
  ['2023-01-31', 1, '2023-02-28'],
  ['2024-03-31', -1, '2024-02-29'],
  ['2024-11-15', 3, '2025-02-15'],
  ['2024-01-15', -13, '2022-12-15'],
])('counts %s and %i months as %s', (day, months, other) => {
  expect(addMonths(day, months)).toBe(other);
});

it('begins a week on its Monday, also on a Sunday', () => {
  expect(weekDays('2026-03-01')).toEqual(weekDays('2026-02-23'));
  expect(weekDays('2026-03-01')).toMatchObject({ 0: '2026-02-23', 6: '2026-03-01', length: 7 });
});

it('lays a month out in weeks', () => {
  const september = monthGrid('2024-09-17');
  expect(september).toHaveLength(6);
  expect(september[0]).toEqual([null, null, null, null, null, null, '2024-09-01']);
  expect(september[5]).toEqual(['2024-09-30', null, null, null, null, null, null]);
  expect(monthGrid('2021-02-10').flat().filter(Boolean)).toHaveLength(28);
  expect(monthGrid('2021-02-10')).toHaveLength(4);
});

it('reads an instant on the location’s clock', () => {
  expect(dayOfInstant('2026-03-06T23:30:00.000Z', 'Europe/Rome')).toBe('2026-03-07');
  expect(clockOfInstant('2026-03-06T23:30:00.000Z', 'Europe/Rome')).toBe('00:30');
  expect([dayOfInstant('domani', 'Europe/Rome'), clockOfInstant(null, 'Europe/Rome')]).toEqual([null, '']);
});

it('knows when the days around a change of the clocks begin', () => {
  const [from, to] = ['2024-10-25T22:00:00.000Z', '2024-10-28T23:00:00.000Z'];
  expect(daysAround('2024-10-27', -1, 2, 'Europe/Rome')).toEqual({ from, to });
  expect(daysAround('2024-10-32', 0, 1, 'Europe/Rome')).toBeNull();
});
