import { DAY_MS, requireTimeZone, wallTimeAt, type Instant } from '../../time/time-zone';
import { wallClockToInstant } from '../../time/wall-clock';

export const CLOSE_DEADLINE_DAYS = 3;

export interface WorkTimes {
  plannedStartAt: Instant | string | null;
  plannedEndAt: Instant | string | null;
  createdAt: Instant | string;
}

export interface DeadlineExtension {
  /** An extension without one is granted. */
  status?: string | null;
  newDeadlineAt: Instant | string | null;
  decidedAt: Instant | string | null;
}

const timeOf = (instant: Instant | string) => new Date(instant).getTime();

/** The instant by which a technician has to close the work; null without a plan that can be read. */
export function closeDeadlineOf(
  work: WorkTimes,
  extensions: readonly DeadlineExtension[],
  timeZone: string,
): string | null {
  requireTimeZone(timeZone);
  const planned = timeOf(work.plannedEndAt ?? work.plannedStartAt ?? NaN);
  if (Number.isNaN(planned)) return null;
  const created = timeOf(work.createdAt);
  const standard = daysLater(created > planned ? created : planned, timeZone);
  const extended = lastGranted(extensions);
  return extended !== null && extended > timeOf(standard) ? new Date(extended).toISOString() : standard;
}

/** At the same time of day, also when the clocks change in between. */
function daysLater(instant: number, timeZone: string): string {
  const wall = new Date(wallTimeAt(instant, timeZone) + CLOSE_DEADLINE_DAYS * DAY_MS).toISOString().slice(0, -1);
  const deadline = wallClockToInstant(wall, timeZone);
  if (deadline === null) throw new RangeError(`Not a wall clock: ${wall}`);
  return deadline;
}

/** The extension decided last replaces the earlier ones, even when it grants less. */
function lastGranted(extensions: readonly DeadlineExtension[]): number | null {
  let last: { deadline: number; decided: number } | null = null;
  for (const { status, newDeadlineAt, decidedAt } of extensions) {
    if ((status ?? 'granted') !== 'granted' || newDeadlineAt === null || decidedAt === null) continue;
    const decided = timeOf(decidedAt);
    if (decided > (last?.decided ?? -Infinity)) last = { deadline: timeOf(newDeadlineAt), decided };
  }
  return last && last.deadline;
}

export const isCloseBlocked = (
  work: { archivedAt: Instant | string | null; status: string },
  deadline: Instant | string | null,
  now: Instant | string,
) =>
  deadline !== null &&
  work.archivedAt === null &&
  work.status !== 'done' &&
  work.status !== 'canceled' &&
  timeOf(now) > timeOf(deadline);
