import { HOUR_MS } from '../../../domain/time/time-zone';
import { isOpenWork, type FieldWork } from '../../../domain/works/field-work';
import { compareRouteStops, plannedTime } from '../../../domain/works/route/route-stops';
import { closeDeadlineOf } from '../../../domain/works/times/close-deadline';
import { dayOfInstant, daysAround } from '../../../domain/works/times/days-in-zone';
import type { WorkBlock } from '../store/work-block';

export interface OverdueWork {
  work: FieldWork;
  deadlineAt: string | null;
  /** Past its deadline: as long as it is open, nothing else may be changed. */
  blocking: boolean;
}

export interface OverdueWorks {
  /** The one that was planned first comes first. */
  works: OverdueWork[];
  /** The first deadline of all. */
  deadlineAt: string | null;
  hoursLeft: number | null;
  blocked: boolean;
}

export interface TodayStop {
  work: FieldWork;
  /** From 1. */
  position: number;
  next: boolean;
}

/** What a technician has to close before anything else, and where to go today. */
export interface TodayView {
  overdue: OverdueWorks;
  route: TodayStop[];
}

const plannedEnd = ({ plannedStartAt, plannedEndAt }: FieldWork) => plannedTime(plannedEndAt ?? plannedStartAt);

/** A work that ends at midnight is of the day before, but one that begins then isn't. */
function wasOverBy(startOfDay: number, work: FieldWork): boolean {
  const end = plannedEnd(work) ?? Infinity;
  return end < startOfDay || (end === startOfDay && plannedTime(work.plannedStartAt)! < startOfDay);
}

/** The same work may be given more than once. Without a staff member the route is everybody's. */
export function todayView(
  works: readonly FieldWork[],
  block: WorkBlock | null,
  now: Date,
  timeZone: string,
  staffMemberId: string | null,
): TodayView {
  const today = dayOfInstant(now, timeZone);
  const startOfToday = Date.parse((today && daysAround(today, 0, 1, timeZone)?.from) ?? '');
  const isListed = ({ id }: FieldWork) => block?.overdueIds.includes(id) ?? false;
  const isOverdue = (work: FieldWork) => isListed(work) || wasOverBy(startOfToday, work);
  const isPast = (deadlineAt: string | null) => deadlineAt !== null && Date.parse(deadlineAt) < now.getTime();

  const open = onlyOnce(works).filter(isOpenWork);
  const overdue = open
    .filter(isOverdue)
    .map((work) => ({ work, deadlineAt: deadlineOfWork(work, timeZone) }))
    .map((row) => ({ ...row, blocking: isListed(row.work) || isPast(row.deadlineAt) }))
    .sort((a, b) => (plannedEnd(a.work) ?? 0) - (plannedEnd(b.work) ?? 0));
  const deadlineAt = earliest(overdue.map((row) => row.deadlineAt));

  /** Whoever works through the night still has that work before them. */
  const hasBegunBy = (day: string, { plannedStartAt }: FieldWork) =>
    (dayOfInstant(plannedStartAt, timeZone) ?? 'never') <= day;
  const route = open
    .filter((work) => !isOverdue(work) && today !== null && hasBegunBy(today, work))
    .filter((work) => staffMemberId === null || work.assignedStaffIds.includes(staffMemberId))
    .sort(compareRouteStops);

  return {
    overdue: {
      works: overdue,
      deadlineAt,
      hoursLeft:
        deadlineAt === null ? null : Math.max(0, Math.floor((Date.parse(deadlineAt) - now.getTime()) / HOUR_MS)),
      blocked: block?.blocked ?? isPast(deadlineAt),
    },
    route: route.map((work, index) => ({ work, position: index + 1, next: index === 0 })),
  };
}

function onlyOnce(works: readonly FieldWork[]): FieldWork[] {
  const seen = new Set<string>();
  return works.filter(({ id }) => !seen.has(id) && seen.add(id));
}

const earliest = (deadlines: readonly (string | null)[]): string | null =>
  deadlines.filter((deadline) => deadline !== null).sort((a, b) => Date.parse(a) - Date.parse(b))[0] ?? null;

/** As the cloud says, or else counted here; null for a work that nobody has planned. */
export function deadlineOfWork(work: FieldWork, timeZone: string): string | null {
  if (work.closeDeadlineAt) return work.closeDeadlineAt;
  if (plannedEnd(work) === null) return null;
  const extensions = work.deadlineExtensions.map((extension) => ({
    ...extension,
    status: extension.status.toLowerCase(),
  }));
  return closeDeadlineOf(work, extensions, timeZone);
}
