import { expect, it } from 'vitest';
import { openingHoursFromDays } from '../../../domain/time/opening-hours';
import {
  initialMinute,
  minuteOfSlot,
  openingChoices,
  pickupDayKey,
  pickupSummary,
  quickChoices,
  slotWallClock,
  stepMinute,
} from './pickup-time';

const ROME = 'Europe/Rome';
/** Rome's winter time. */
const at = (time: string, day = '2026-03-07') => new Date(`${day}T${time}:00+01:00`);

it.each([
  ['00:00', [10, 15, 20, 30, 45, 60]],
  ['12:03', [735, 740, 745, 755, 770, 785]],
  ['23:20', [1410, 1415, 1420, 1430]],
  ['23:46', []],
])('offers what is left of the day at %s', (time, minutes) => {
  expect(quickChoices(at(time), ROME).map(({ minute }) => minute)).toEqual(minutes);
  expect(initialMinute('today', at(time), ROME, null)).toBe(minutes[0] ?? null);
});

it('offers the opening times of tomorrow', () => {
  const range = (start: string) => ({ start, end: '23:00' });
  const hours = openingHoursFromDays([{ day: 7, ranges: ['16:00', '10:59', '11:00'].map(range) }]);
  expect(openingChoices(hours, at('23:30'), ROME)).toEqual([
    { name: 'Mattina', minute: 659 },
    { name: 'Pranzo', minute: 660 },
    { name: 'Cena', minute: 960 },
  ]);
  expect(openingChoices(hours, at('12:00', '2026-03-08'), ROME)).toEqual([{ name: 'Pranzo', minute: 720 }]);
});

it('counts days by the calendar of the house', () => {
  expect(pickupDayKey(at('23:30', '2026-12-31'), ROME, 'tomorrow')).toBe('2027-01-01');
  // The night that has only 23 hours.
  expect(pickupDayKey(at('23:30', '2026-03-28'), ROME, 'tomorrow')).toBe('2026-03-29');
  expect(minuteOfSlot(slotWallClock('2026-03-07', 485))).toBe(485);
});

it('takes no step out of the day', () => {
  expect([stepMinute(735, -60, 724), stepMinute(1400, 60, 0), stepMinute(725, -1, 724)]).toEqual([735, 1400, 724]);
});

it.each([
  [0, 'Ritiro oggi alle 20:00'],
  [1, 'Ritiro oggi alle 20:00 · tra 1 minuto'],
  [75, 'Ritiro oggi alle 20:00 · tra 1 h 15 min'],
  [120, 'Ritiro oggi alle 20:00 · tra 2 h'],
])('tells that an order is wanted in %s minutes', (ahead, text) => {
  expect(pickupSummary('today', 1200, 1200 - ahead)).toBe(text);
});
