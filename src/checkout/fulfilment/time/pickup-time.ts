import { counted } from '../../../domain/counted';
import { openingStartMinutes, weekdayOf, type OpeningHours } from '../../../domain/time/opening-hours';
import { localMoment, minuteOfDay } from '../../../domain/time/schedules';
import { DAY_MS, dayText, startOfDay, wallTimeAt, type Instant } from '../../../domain/time/time-zone';
import { clockLabel } from '../../../domain/works/times/day-time';

/** The days that an order can be wanted for, by the calendar on the wall. */
export type PickupDay = 'today' | 'tomorrow';

/** A minute of the day, counted from midnight: 23:59. */
export const LAST_MINUTE = 1439;

const QUICK_OFFSETS = [10, 15, 20, 30, 45, 60];
const STEP = 5;
const FIRST_LEAD = 10;
const NOON = 720;
const LUNCH_FROM = 660;
const DINNER_FROM = 960;

const startOf = (now: Instant, timeZone: string, day: PickupDay) =>
  startOfDay(wallTimeAt(now, timeZone)) + (day === 'tomorrow' ? DAY_MS : 0);

export const pickupDayKey = (now: Instant, timeZone: string, day: PickupDay): string =>
  dayText(startOf(now, timeZone, day));

export const currentMinute = (now: Instant, timeZone: string): number => localMoment(now, timeZone).minute;

export const earliestMinute = (now: Instant, timeZone: string, day: PickupDay): number =>
  day === 'tomorrow' ? 0 : currentMinute(now, timeZone) + 1;

const roundedUp = (minute: number) => Math.ceil(minute / STEP) * STEP;

/** What is left of today. */
export const quickChoices = (now: Instant, timeZone: string) =>
  QUICK_OFFSETS.map((minutesAhead) => ({
    minutesAhead,
    minute: roundedUp(currentMinute(now, timeZone) + minutesAhead),
  })).filter(({ minute }) => minute <= LAST_MINUTE);

function mealAt(minute: number): string {
  if (minute < LUNCH_FROM) return 'Mattina';
  return minute < DINNER_FROM ? 'Pranzo' : 'Cena';
}

/** When the house opens tomorrow. */
export function openingChoices(hours: OpeningHours | null, now: Instant, timeZone: string) {
  const starts = hours ? openingStartMinutes(hours, weekdayOf(startOf(now, timeZone, 'tomorrow'))) : [];
  return (starts.length > 0 ? starts : [NOON]).map((minute) => ({ name: mealAt(minute), minute }));
}

/** What is proposed first; null when today has no time left. */
export function initialMinute(
  day: PickupDay,
  now: Instant,
  timeZone: string,
  hours: OpeningHours | null,
): number | null {
  if (day === 'tomorrow') return openingChoices(hours, now, timeZone)[0]!.minute;
  const minute = roundedUp(currentMinute(now, timeZone) + FIRST_LEAD);
  return minute <= LAST_MINUTE ? minute : null;
}

/** A step that leads out of the day isn't taken. */
export function stepMinute(minute: number, delta: number, earliest: number): number {
  const stepped = minute + delta;
  return stepped >= earliest && stepped <= LAST_MINUTE ? stepped : minute;
}

export const formatMinute = clockLabel;

/** "2026-03-07T20:30" */
export const slotWallClock = (dayKey: string, minute: number): string => `${dayKey}T${formatMinute(minute)}`;

export const minuteOfSlot = (slot: string): number => minuteOfDay(slot.slice(slot.indexOf('T') + 1));

export function pickupSummary(day: PickupDay, minute: number, current: number): string {
  if (day === 'tomorrow') return `Ritiro domani alle ${formatMinute(minute)}`;
  const base = `Ritiro oggi alle ${formatMinute(minute)}`;
  const ahead = minute - current;
  return ahead < 1 ? base : `${base} · tra ${spanText(ahead)}`;
}

function spanText(minutes: number): string {
  if (minutes < 60) return counted(minutes, 'minuto', 'minuti');
  const rest = minutes % 60;
  return `${Math.floor(minutes / 60)} h${rest === 0 ? '' : ` ${rest} min`}`;
}
