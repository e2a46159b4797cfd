import { afterEach, expect, test, vi } from 'vitest';
import { instantToWallClock, wallClockToInstant } from './wall-clock';

const ROME = 'Europe/Rome';

test.each([
  [' 2026-07-01T20:30 ', '2026-07-01T18:30:00.000Z'],
  ['2026-01-01T00:15:59.5', '2025-12-31T23:15:59.500Z'],
  ['2024-02-29T12:00:00.1239', '2024-02-29T11:00:00.123Z'],
  // As somebody types the year 2026. Rome's noon was still the sun's.
  ['0020-01-01T12:00', '0020-01-01T11:10:04.000Z'],
  // The clocks skip this half hour, so it lasts until 03:30.
  ['2025-03-30T02:30', '2025-03-30T01:30:00.000Z'],
  // The clocks show this one twice.
  ['2025-10-26T02:30', '2025-10-26T00:30:00.000Z'],
])('the clocks of Rome show %s at %s', (text, instant) => {
  expect(wallClockToInstant(text, ROME)).toBe(instant);
});

test.each([
  '',
  '2025-02-29T12:00',
  '2026-04-31T12:00',
  '2026-04-30T24:00',
  '2026-04-30T12:60',
  '2026-04-30 12:00',
  '2026-04-30T12:00Z',
  '2026-04-30T12:00+02:00',
])('no clock shows "%s"', (text) => {
  expect(wallClockToInstant(text, ROME)).toBeNull();
});

test.each([
  ['2025-03-30T00:59:59.999Z', '2025-03-30T01:59'],
  [new Date('2025-03-30T01:00:00Z'), '2025-03-30T03:00'],
  [Date.UTC(2026, 6, 1, 22), '2026-07-02T00:00'],
  [null, ''],
  ['soon', ''],
])('%s reads %s in Rome', (instant, text) => {
  expect(instantToWallClock(instant, ROME)).toBe(text);
});

test('a clock without a known place is a fault, even with nothing to show', () => {
  const missing = new RangeError('timeZone is required: a wall clock has no instant without one');
  expect(() => instantToWallClock(null, '')).toThrow(missing);
  expect(() => wallClockToInstant('', '')).toThrow(missing);
  expect(() => instantToWallClock('', 'Europe/Roma')).toThrow(new RangeError('Unknown time zone: Europe/Roma'));
});

afterEach(() => void vi.restoreAllMocks());

test('midnight is read right on a tablet, which writes it as 24 o’clock', () => {
  const { DateTimeFormat } = Intl;
  vi.spyOn(Intl, 'DateTimeFormat').mockImplementation(function (locale, options) {
    return new DateTimeFormat(locale, { ...options, hourCycle: 'h24' });
  });
  // London's midnight is the instant at which its offset is looked up.
  expect(instantToWallClock('2026-01-10T00:05:00Z', 'Europe/London')).toBe('2026-01-10T00:05');
});
