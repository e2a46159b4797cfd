import { DAY_MS, dayText, HOUR_MS, instantAtWallTime, wallTimeAt, type Instant } from './time-zone';
import { readUtcText } from './wall-clock';

/** A night shift sells on the evening it began. */
export const BUSINESS_DAY_START_HOUR = 4;

/** From the start up to, not including, the end. */
export interface DayBounds {
  startUtc: Date;
  endUtc: Date;
}

export const businessDayOf = (instant: Instant, timeZone: string, startHour = BUSINESS_DAY_START_HOUR) =>
  dayText(wallTimeAt(instant, timeZone) - startHour * HOUR_MS);

/** A clock change inside the day makes it 23 or 25 hours long. */
export function businessDayBoundsUtc(day: string, timeZone: string, startHour = BUSINESS_DAY_START_HOUR): DayBounds {
  const midnight = readUtcText(`${day}T00:00:00.000Z`);
  if (midnight === null) throw new RangeError('day must be YYYY-MM-DD');
  const start = midnight + startHour * HOUR_MS;
  return {
    startUtc: new Date(instantAtWallTime(start, timeZone)),
    endUtc: new Date(instantAtWallTime(start + DAY_MS, timeZone)),
  };
}

export const fiscalDayBoundsUtc = (day: string, timeZone: string) => businessDayBoundsUtc(day, timeZone, 0);
