export type Instant = Date | number;

/**
 * What a clock on the wall shows, as the milliseconds of the same date and time in UTC. Days and hours add up on it
 * without clock changes, and `Date`'s UTC fields read it.
 */
export type WallTime = number;

export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

export const startOfDay = (wall: WallTime): WallTime => Math.floor(wall / DAY_MS) * DAY_MS;

/** "2026-03-07" */
export const dayText = (wall: WallTime) => new Date(wall).toISOString().slice(0, 10);

interface Zone {
  clock: Intl.DateTimeFormat;
  /** The zone's offset at midnight UTC, by the number of the day. */
  midnightOffsets: Map<number, number>;
}

const zones = new Map<string, Zone>();

/** Without this check an empty name would quietly mean the device's own zone. */
export function requireTimeZone(timeZone: string): Zone {
  if (!timeZone) throw new RangeError('timeZone is required: a wall clock has no instant without one');
  let zone = zones.get(timeZone);
  if (!zone) {
    zone = { clock: openClock(timeZone), midnightOffsets: new Map() };
    zones.set(timeZone, zone);
  }
  return zone;
}

function openClock(timeZone: string): Intl.DateTimeFormat {
  try {
    return new Intl.DateTimeFormat('en-US', {
      timeZone,
      hourCycle: 'h23',
      year: 'numeric',
      month: 'numeric',
      day: 'numeric',
      hour: 'numeric',
      minute: 'numeric',
      second: 'numeric',
    });
  } catch {
    throw new RangeError(`Unknown time zone: ${timeZone}`);
  }
}

export function wallTimeAt(instant: Instant, timeZone: string): WallTime {
  const time = Number(instant);
  return time + offsetAt(time, requireTimeZone(timeZone));
}

/** A time that the clocks show twice is its first one. A time that they skip moves on by what was skipped. */
export function instantAtWallTime(wall: WallTime, timeZone: string): number {
  const zone = requireTimeZone(timeZone);
  const early = wall - offsetAt(wall - DAY_MS, zone);
  const late = wall - offsetAt(wall + DAY_MS, zone);
  const [first, last] = early < late ? [early, late] : [late, early];
  return [first, last].find((instant) => instant + offsetAt(instant, zone) === wall) ?? last;
}

/**
 * Android answers each question about a zone's clock through Java, too slowly for a list of times. So a day whose two
 * midnights agree is asked about once; only on the day of a clock change is every instant looked up.
 */
function offsetAt(time: number, zone: Zone): number {
  const day = Math.floor(time / DAY_MS);
  const offset = midnightOffset(day, zone);
  return offset === midnightOffset(day + 1, zone) ? offset : readOffset(time, zone);
}

function midnightOffset(day: number, zone: Zone): number {
  let offset = zone.midnightOffsets.get(day);
  if (offset === undefined) {
    offset = readOffset(day * DAY_MS, zone);
    zone.midnightOffsets.set(day, offset);
  }
  return offset;
}

function readOffset(time: number, { clock }: Zone): number {
  const [month, day, year, hour, minute, second] = clock.format(time).match(/\d+/g)!.map(Number) as number[];
  // Not Date.UTC, which takes the half-typed year 20 for 1920.
  const wall = new Date(time);
  wall.setUTCFullYear(year!, month! - 1, day);
  // Android writes midnight as 24 o'clock of the day that begins.
  return wall.setUTCHours(hour! % 24, minute, second) - time;
}
