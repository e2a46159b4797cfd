import { businessDayBoundsUtc, businessDayOf } from '../../domain/time/business-day';
import { HOUR_MS, type Instant } from '../../domain/time/time-zone';
import { instantToWallClock } from '../../domain/time/wall-clock';
import type { ReservationRow } from './reservation-row';

/** How long before its guests come a table tells that it is booked. */
const BADGE_AHEAD_MS = 2 * HOUR_MS;

/** The business day around the instant, as the cloud is asked for it. */
export function reservationDayWindow(instant: Instant, timeZone: string): { from: string; to: string } {
  const { startUtc, endUtc } = businessDayBoundsUtc(businessDayOf(instant, timeZone), timeZone);
  return { from: startUtc.toISOString(), to: endUtc.toISOString() };
}

/** Without a network the list stays as it was read, and those who didn't come yesterday aren't expected today. */
export const expectedSince = (rows: readonly ReservationRow[], dayStart: string): ReservationRow[] =>
  rows.filter(({ startsAt }) => !(Number(startsAt) < Date.parse(dayStart)));

/** "20:30" on the clocks of the restaurant. */
export const clockOf = (instant: Instant, timeZone: string): string => instantToWallClock(instant, timeZone).slice(11);

export const byStart = (a: ReservationRow, b: ReservationRow): number => Number(a.startsAt) - Number(b.startsAt);

/** When the next guests come, by their table. Those who are late keep it. */
export function upcomingTableBookings(
  rows: readonly ReservationRow[],
  now: Instant,
  timeZone: string,
): ReadonlyMap<string, string> {
  const bookings = new Map<string, string>();
  for (const { tableId, status, startsAt } of rows.toSorted(byStart)) {
    const isDue = status !== 'seated' && Number(startsAt) <= Number(now) + BADGE_AHEAD_MS;
    if (tableId !== null && isDue && !bookings.has(tableId)) bookings.set(tableId, clockOf(startsAt, timeZone));
  }
  return bookings;
}
