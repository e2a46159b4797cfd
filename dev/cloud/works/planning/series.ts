import { RecurrenceFrequency, type RecurrenceEndMode } from '../../../../src/api/schema-enums';
import { DAY_MS, instantAtWallTime, MINUTE_MS, wallTimeAt } from '../../../../src/domain/time/time-zone';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import { timeZoneAt } from '../../orders/house-time';
import { isOfficeOf } from '../rights';
import { refusal } from '../../refusal';
import { refuseWork } from '../work';
import { planWork, type NewWork } from './plan';

interface Rule {
  startAt: string;
  frequency: RecurrenceFrequency;
  interval: number;
  endMode: RecurrenceEndMode;
  durationMinutes?: number | null;
  count?: number | null;
  endDate?: string | null;
}

const MAX_OCCURRENCES = 200;

/** The nth time on the wall clock, so that a series keeps its hour when the clocks change. */
const STEPS: Record<RecurrenceFrequency, (start: number, steps: number) => number> = {
  daily: (start, steps) => start + steps * DAY_MS,
  weekly: (start, steps) => start + steps * 7 * DAY_MS,
  monthly: monthsLater,
};

/** The 31st becomes the last day of a shorter month, and only of that one. */
function monthsLater(start: number, months: number): number {
  const date = new Date(start);
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth() + months];
  const lastDay = new Date(Date.UTC(year, month + 1, 0)).getUTCDate();
  const day = Date.UTC(year, month, Math.min(date.getUTCDate(), lastDay));
  return day + (start % DAY_MS);
}

function demandSound({ interval, durationMinutes, endMode, count, endDate }: Rule): void {
  if (interval < 1) throw refuseWork('recurrence_invalid_interval');
  if (durationMinutes != null && durationMinutes < 1) throw refuseWork('recurrence_invalid_duration');
  if (endMode === 'count' && (count == null || count < 1)) throw refuseWork('recurrence_invalid_count');
  if (endMode === 'date' && endDate == null) throw refuseWork('recurrence_invalid_end_date');
}

function occurrences(rule: Rule, timeZone: string): string[] {
  demandSound(rule);
  const start = wallTimeAt(Date.parse(rule.startAt), timeZone);
  const lastDay = rule.endMode === 'date' ? Math.floor(wallTimeAt(Date.parse(rule.endDate!), timeZone) / DAY_MS) : null;
  const times: string[] = [];
  for (let step = 0; ; step++) {
    const wall = STEPS[rule.frequency](start, step * rule.interval);
    if (lastDay === null ? step >= rule.count! : Math.floor(wall / DAY_MS) > lastDay) break;
    if (times.length === MAX_OCCURRENCES) throw refuseWork('recurrence_limit_exceeded');
    times.push(new Date(instantAtWallTime(wall, timeZone)).toISOString());
  }
  return times;
}

export const previewSeries = ({ locationId, rule }: AtLocation & { rule: Rule }, { state }: CloudContext) =>
  occurrences(rule, timeZoneAt(state, locationId));

/** A task for each time: all of them, or none. */
export function createSeries(
  { locationId, input }: AtLocation & { input: { rule: Rule; template: Omit<NewWork, 'kind'> } },
  context: CloudContext,
) {
  if (!isOfficeOf(context, locationId, 'TASK')) {
    throw refusal('PERMISSION_DENIED', undefined, { permission: 'tasks.write' });
  }
  const { rule, template } = input;
  const times = occurrences(rule, timeZoneAt(context.state, locationId));
  if (times.length === 0) throw refuseWork('recurrence_produces_no_occurrence');
  return times.map((plannedStartAt) => {
    const end = Date.parse(plannedStartAt) + (rule.durationMinutes ?? 0) * MINUTE_MS;
    const plannedEndAt = rule.durationMinutes ? new Date(end).toISOString() : null;
    return planWork(context, locationId, { ...template, kind: 'TASK', plannedStartAt, plannedEndAt });
  });
}
