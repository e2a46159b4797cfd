import { businessDayBoundsUtc, businessDayOf } from '../../domain/time/business-day';
import { houseZone } from '../../domain/time/house-zone';
import { HOUR_MS, type Instant } from '../../domain/time/time-zone';
import { instantToWallClock } from '../../domain/time/wall-clock';
import type { ReservationRow } from './reservation-row';

/** How long before its guests come a table tells that it is booked. */
const BADGE_AHEAD_MS = 2 * HOUR_MS;

/** The business day around the instant, as the cloud is asked for it. */
export function reservationDayWindow(instant: Instant): { from: string; to: string } {
  const { startUtc, endUtc } = businessDayBoundsUtc(businessDayOf(instant, houseZone()), houseZone());
  return { from: startUtc.toISOString(), to: endUtc.toISOString() };
}

/** Without a network the list stays as it was read, and those who didn't come yesterday aren't expected today. */
export const expectedSince = (rows: readonly ReservationRow[], dayStart: string): ReservationRow[] =>
  rows.filter(({ startsAt }) => !(Number(startsAt) < Date.parse(dayStart)));

/** "20:30" */
export const clockOf = (startsAt: Instant): string => instantToWallClock(startsAt, houseZone()).slice(11);

export const byStart = (a: ReservationRow, b: ReservationRow): number => Number(a.startsAt) - Number(b.startsAt);

/** When the next guests come, by their table. Those who are late keep it. */
export function upcomingTableBookings(rows: readonly ReservationRow[], now: Instant): ReadonlyMap<string, string> {
  const bookings = new Map<string, string>();
  for (const { tableId, status, startsAt } of rows.toSorted(byStart)) {
    const isDue = status !== 'seated' && Number(startsAt) <= Number(now) + BADGE_AHEAD_MS;
    if (tableId !== null && isDue && !bookings.has(tableId)) bookings.set(tableId, clockOf(startsAt));
  }
  return bookings;
}
