import { expect, test } from 'vitest';
import { businessDayBoundsUtc, businessDayOf, fiscalDayBoundsUtc } from './business-day';

const ROME = 'Europe/Rome';

test.each([
  ['2026-01-01T02:59:59Z', '2025-12-31'],
  ['2026-01-01T03:00:00Z', '2026-01-01'],
])('at %s the till sells on %s', (instant, day) => {
  expect(businessDayOf(new Date(instant), ROME)).toBe(day);
});

test.each([
  ['2025-03-29', '2025-03-29T03:00:00Z', '2025-03-30T02:00:00Z'],
  ['2025-10-25', '2025-10-25T02:00:00Z', '2025-10-26T03:00:00Z'],
])('the business day %s follows the clock change inside it', (day, start, end) => {
  expect(businessDayBoundsUtc(day, ROME)).toEqual({ startUtc: new Date(start), endUtc: new Date(end) });
});

test('a fiscal day runs from midnight to midnight', () => {
  expect(fiscalDayBoundsUtc('2026-07-31', ROME)).toEqual({
    startUtc: new Date('2026-07-30T22:00:00Z'),
    endUtc: new Date('2026-07-31T22:00:00Z'),
  });
});

test.each(['2025-3-1', '2025-02-30', '2025-03-01T00:00'])('%s has no bounds', (day) => {
  expect(() => businessDayBoundsUtc(day, ROME)).toThrow(new RangeError('day must be YYYY-MM-DD'));
});
