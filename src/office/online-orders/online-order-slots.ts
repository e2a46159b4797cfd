import {
  closingMinute,
  END_OF_DAY,
  isAllDayRange,
  openingStartMinutes,
  openStatus,
  rangesOn,
  weekdayOf,
  type OpeningHours,
  type OpeningRange,
} from '../../domain/time/opening-hours';
import { minuteOfDay } from '../../domain/time/schedules';
import {
  DAY_MS,
  dayText,
  instantAtWallTime,
  MINUTE_MS,
  startOfDay,
  wallTimeAt,
  type Instant,
  type WallTime,
} from '../../domain/time/time-zone';

export interface OnlineOrderOptions {
  /** As soon as possible, a slot of today, or a slot of today or the days after. */
  window: 'now' | 'today' | 'days';
  daysAhead: number;
  askPickupTime: boolean;
}

export interface OnlineOrderSlots {
  /** When an order for as soon as possible is ready. */
  asapAt: Date | null;
  /** Today's. */
  slots: Date[];
  days: { date: string; slots: Date[] }[];
}

export const MAX_ONLINE_DAYS_AHEAD = 7;

const SLOT_MS = 15 * MINUTE_MS;

const roundUpToSlot = (time: number) => Math.ceil(time / SLOT_MS) * SLOT_MS;

export function onlineOrderSlots(
  hours: OpeningHours,
  now: Instant,
  timeZone: string,
  leadMinutes: number,
  options: Pick<OnlineOrderOptions, 'window' | 'daysAhead'> = { window: 'now', daysAhead: 0 },
): OnlineOrderSlots {
  const place = { hours, timeZone };
  const leadMs = leadMinutes * MINUTE_MS;
  if (options.window === 'now') return slotsFromNow(place, Number(now), leadMs);

  const daysAhead = options.window === 'days' ? Math.floor(options.daysAhead) : 0;
  const days = slotsByOpeningDay(place, Number(now), leadMs, Math.min(Math.max(daysAhead, 0), MAX_ONLINE_DAYS_AHEAD));
  const today = dayText(todayAt(now, timeZone));
  const slots = days.find(({ date }) => date === today)?.slots ?? [];
  return { asapAt: slots[0] ?? null, slots, days };
}

interface Place {
  hours: OpeningHours;
  timeZone: string;
}

/** Today's open quarter hours, and those after midnight of an evening that runs past it. */
function slotsFromNow(place: Place, now: number, leadMs: number): OnlineOrderSlots {
  const { hours, timeZone } = place;
  const isOpen = (time: number) => openStatus(hours, time, timeZone).open;
  const today = todayAt(now, timeZone);
  const tonight = instantAtWallTime(today + DAY_MS, timeZone);
  const first = roundUpToSlot(now + leadMs);

  const slots: Date[] = [];
  let time = first;
  for (; time < tonight; time += SLOT_MS) if (isOpen(time)) slots.push(new Date(time));
  if (isOpen(tonight - MINUTE_MS)) {
    for (; time < now + DAY_MS && isOpen(time); time += SLOT_MS) slots.push(new Date(time));
  }
  return {
    asapAt: slots[0]?.getTime() === first ? slots[0] : null,
    slots,
    days: slots.length > 0 ? [{ date: dayText(today), slots }] : [],
  };
}

function slotsByOpeningDay(place: Place, now: number, leadMs: number, daysAhead: number): OnlineOrderSlots['days'] {
  const today = todayAt(now, place.timeZone);
  const openings: (Opening & { date: WallTime })[] = [];
  for (let day = -1; day <= daysAhead; day++) {
    // What is left of last night's opening is sold today.
    const date = today + Math.max(day, 0) * DAY_MS;
    for (const opening of openingsOn(place, today + day * DAY_MS)) openings.push({ ...opening, date });
  }

  const ends = new Set(openings.map(({ end }) => end));
  const taken = new Set<number>();
  const days = new Map<WallTime, number[]>();
  for (const { start, end, date } of openings) {
    // The kitchen is already at work where one opening follows another without a gap.
    const cookingFrom = ends.has(start) ? now : Math.max(now, start);
    const first = Math.max(roundUpToSlot(cookingFrom + leadMs), roundUpToSlot(start));
    for (let time = first; time < end; time += SLOT_MS) {
      if (taken.has(time)) continue;
      taken.add(time);
      if (!days.has(date)) days.set(date, []);
      days.get(date)!.push(time);
    }
  }
  return [...days].map(([date, times]) => ({
    date: dayText(date),
    slots: times.sort((a, b) => a - b).map((time) => new Date(time)),
  }));
}

interface Opening {
  start: number;
  end: number;
}

/** The openings that begin on the date. Hours up to midnight and those that go on from midnight are one opening. */
function openingsOn({ hours, timeZone }: Place, date: WallTime): Opening[] {
  const weekday = weekdayOf(date);
  const beganYesterday = rangesOn(hours, weekday - 1).some(({ end }) => end === END_OF_DAY);
  const afterMidnight = rangesOn(hours, weekday + 1)
    .filter(goesOnFromMidnight)
    .map(({ end }) => minuteOfDay(end));
  return rangesOn(hours, weekday)
    .filter((range) => !(beganYesterday && goesOnFromMidnight(range)))
    .map((range) => ({
      start: instantAtWallTime(date + minuteOfDay(range.start) * MINUTE_MS, timeZone),
      end: instantAtWallTime(
        date + (closingMinute(range) + (range.end === END_OF_DAY ? Math.max(0, ...afterMidnight) : 0)) * MINUTE_MS,
        timeZone,
      ),
    }));
}

const goesOnFromMidnight = (range: OpeningRange) => range.start === '00:00' && !isAllDayRange(range);

/** Without a time to choose, an order for now needs a kitchen that is open when the order is ready. */
export const isOrderable = ({ asapAt, days }: OnlineOrderSlots, { window, askPickupTime }: OnlineOrderOptions) =>
  (!askPickupTime && asapAt !== null) || ((askPickupTime || window !== 'now') && days.length > 0);

export function nextOrderableAt(
  hours: OpeningHours,
  now: Instant,
  timeZone: string,
  leadMinutes: number,
  options: OnlineOrderOptions,
): Date | null {
  const today = todayAt(now, timeZone);
  const dates = Array.from({ length: MAX_ONLINE_DAYS_AHEAD + 1 }, (_, day) => today + day * DAY_MS);
  const candidates =
    options.window === 'now'
      ? dates.flatMap((date) => openingsOn({ hours, timeZone }, date).map(({ start }) => start))
      : dates.map((date) => instantAtWallTime(date, timeZone));
  for (const candidate of candidates.sort((a, b) => a - b)) {
    if (candidate <= Number(now)) continue;
    const slots = onlineOrderSlots(hours, candidate, timeZone, leadMinutes, options);
    if (isOrderable(slots, options)) return options.window === 'now' ? new Date(candidate) : slots.days[0]!.slots[0]!;
  }
  return null;
}

export function nextOpeningAt(hours: OpeningHours, now: Instant, timeZone: string): Date | null {
  const today = todayAt(now, timeZone);
  for (let date = today; date <= today + 7 * DAY_MS; date += DAY_MS) {
    const start = openingStartMinutes(hours, weekdayOf(date))
      .map((minute) => instantAtWallTime(date + minute * MINUTE_MS, timeZone))
      .find((time) => time > Number(now));
    if (start !== undefined) return new Date(start);
  }
  return null;
}

const todayAt = (instant: Instant, timeZone: string) => startOfDay(wallTimeAt(instant, timeZone));
