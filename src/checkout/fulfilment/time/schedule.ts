import type { OpeningHours } from '../../../domain/time/opening-hours';
import { wallClockToInstant, instantToWallClock } from '../../../domain/time/wall-clock';
import { dayAndMonth } from '../../../ui/kit/text/days';
import type { Schedule } from '../fulfillment-draft';
import {
  currentMinute,
  earliestMinute,
  formatMinute,
  initialMinute,
  minuteOfSlot,
  openingChoices,
  pickupDayKey,
  pickupSummary,
  quickChoices,
  slotWallClock,
  stepMinute,
  type PickupDay,
} from './pickup-time';

/** The clock on the wall of the house. */
export interface HouseClock {
  now: Date;
  timeZone: string;
  hours: OpeningHours | null;
}

const DAYS: readonly PickupDay[] = ['today', 'tomorrow'];

/** The day that the slot falls on: null for one that is past, or further ahead than the window offers. */
function dayOfSlot(slot: string, { now, timeZone }: HouseClock): PickupDay | null {
  return DAYS.find((day) => slot.startsWith(pickupDayKey(now, timeZone, day))) ?? null;
}

/** After midnight, what was wanted for tomorrow is wanted today. */
const dayOf = ({ scheduleDay, scheduleSlot }: Schedule, clock: HouseClock): PickupDay =>
  (scheduleSlot && dayOfSlot(scheduleSlot, clock)) || scheduleDay;

const slotAt = (day: PickupDay, minute: number | null, { now, timeZone }: HouseClock): Partial<Schedule> => ({
  scheduleDay: day,
  scheduleSlot: minute === null ? null : slotWallClock(pickupDayKey(now, timeZone, day), minute),
});

export const chooseDay = (day: PickupDay, clock: HouseClock): Partial<Schedule> =>
  slotAt(day, initialMinute(day, clock.now, clock.timeZone, clock.hours), clock);

export const chooseProgrammed = (schedule: Schedule, clock: HouseClock): Partial<Schedule> => ({
  ...(schedule.scheduleSlot === null && chooseDay(schedule.scheduleDay, clock)),
  scheduleMode: 'scheduled',
});

export const chooseMinute = (schedule: Schedule, minute: number, clock: HouseClock): Partial<Schedule> =>
  slotAt(dayOf(schedule, clock), minute, clock);

/** An order for Saturday stays one; what was wanted on a day that is over is wanted today. */
export function stepClock({ scheduleSlot }: Schedule, delta: number, clock: HouseClock): Partial<Schedule> {
  if (scheduleSlot === null) return {};
  const minute = minuteOfSlot(scheduleSlot);
  const wanted = scheduleSlot.slice(0, scheduleSlot.indexOf('T'));
  const today = pickupDayKey(clock.now, clock.timeZone, 'today');
  const earliest = wanted > today ? 0 : earliestMinute(clock.now, clock.timeZone, 'today');
  const stepped = stepMinute(minute, delta, earliest);
  return stepped === minute ? {} : { scheduleSlot: slotWallClock(wanted > today ? wanted : today, stepped) };
}

/** What the window shows of the time. */
export function scheduleView(schedule: Schedule, clock: HouseClock) {
  const { now, timeZone, hours } = clock;
  const { scheduleSlot: slot } = schedule;
  const day = dayOf(schedule, clock);
  const isElsewhere = slot !== null && dayOfSlot(slot, clock) === null;
  const minute = slot === null ? null : minuteOfSlot(slot);
  const choices =
    day === 'today'
      ? quickChoices(now, timeZone).map((choice) => ({ label: `${choice.minutesAhead} min`, minute: choice.minute }))
      : openingChoices(hours, now, timeZone).map((choice) => ({ label: choice.name, minute: choice.minute }));
  const [hour = '--', minutes = '--'] = minute === null ? [] : formatMinute(minute).split(':');
  return {
    /** Null while the slot is on neither day. */
    day: isElsewhere ? null : day,
    caption: day === 'today' ? 'Tra' : 'Aperture di domani',
    choices: choices.map((choice) => ({
      ...choice,
      time: formatMinute(choice.minute),
      isChosen: !isElsewhere && choice.minute === minute,
    })),
    hour,
    minutes,
    summary: summaryOf(slot, isElsewhere ? null : day, currentMinute(now, timeZone)),
  };
}

function summaryOf(slot: string | null, day: PickupDay | null, current: number): string {
  if (slot === null) return 'Scegli un orario';
  const minute = minuteOfSlot(slot);
  return day ? pickupSummary(day, minute, current) : `Ritiro il ${dayAndMonth(slot)} alle ${formatMinute(minute)}`;
}

/** When the order is wanted; a time that nobody touched stays what it was to the second. */
export function scheduledAtOf({ scheduleMode, scheduleSlot }: Schedule, before: string | null, timeZone: string) {
  if (scheduleMode === 'asap' || scheduleSlot === null) return null;
  return instantToWallClock(before, timeZone) === scheduleSlot ? before : wallClockToInstant(scheduleSlot, timeZone);
}
