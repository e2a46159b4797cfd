import { numericDayLabel } from '../../../domain/works/labels/day-labels';
import { addDays } from '../../../domain/works/times/calendar-days';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import { spanOf, type PlannedRecord } from '../calendar/time-grid';

export interface WorkDayGroup<Work> {
  /** Null for the works without a date. */
  day: string | null;
  works: Work[];
}

interface Days {
  first: string;
  last: string;
}

/** Null without a readable start. */
function daysOf(work: PlannedRecord, timeZone: string): Days | null {
  const span = spanOf(work);
  const dayAt = (time: number) => dayOfInstant(new Date(time), timeZone)!;
  return span && { first: dayAt(span.startMs), last: dayAt(span.endMs - 1) };
}

/** Still to be done, and not over yet. */
export function isUpcoming(work: PlannedRecord & { status: string }, today: string, timeZone: string): boolean {
  if (work.status === 'done' || work.status === 'canceled') return false;
  const days = daysOf(work, timeZone);
  return days === null || days.last >= today;
}

/** By day, and those without a date at the end. What began earlier and still goes on stands under today. */
export function groupFromToday<Work extends PlannedRecord>(
  works: readonly Work[],
  today: string,
  timeZone: string,
  newestFirst = false,
): WorkDayGroup<Work>[] {
  const unplanned: Work[] = [];
  const byDay = new Map<string, Work[]>();
  for (const work of works) {
    const days = daysOf(work, timeZone);
    const day = days && (days.first < today && days.last >= today ? today : days.first);
    if (day === null) unplanned.push(work);
    else if (!byDay.get(day)?.push(work)) byDay.set(day, [work]);
  }
  const startOf = (work: Work) => spanOf(work)!.startMs;
  const groups: WorkDayGroup<Work>[] = [...byDay.keys()]
    .toSorted()
    .map((day) => ({ day, works: byDay.get(day)!.toSorted((a, b) => startOf(a) - startOf(b)) }));
  if (newestFirst) groups.reverse();
  return unplanned.length > 0 ? [...groups, { day: null, works: unplanned }] : groups;
}

export interface GroupHeading {
  lead: string | null;
  text: string | null;
}

export function groupHeading(day: string | null, today: string): GroupHeading {
  if (day === null) return { lead: 'DA PIANIFICARE', text: null };
  const leads = new Map([
    [today, 'OGGI'],
    [addDays(today, 1), 'DOMANI'],
  ]);
  return { lead: leads.get(day) ?? null, text: numericDayLabel(day) };
}
