import type { FieldWork } from '../../../domain/works/field-work';
import { daysAround, type InstantRange } from '../../../domain/works/times/days-in-zone';

/** Hours that the technician has recorded, on whichever work. */
export interface OwnSegment {
  id: string;
  /** What a warning calls the work. */
  workLabel: string;
  startAt: string;
  endAt: string;
}

export const segmentWorkLabel = (workNumber: number | null | undefined): string =>
  workNumber == null ? 'un altro intervento' : `#${workNumber}`;

/**
 * The technician's hours on the works of this device. Null says that they aren't on the location's staff; as long as
 * nobody has asked the cloud, their works tell who they are.
 */
export function ownSegments(
  works: readonly FieldWork[],
  ownStaffId: string | null = onlyOneOnAllWorks(works),
): OwnSegment[] {
  return works.flatMap(({ number, segments }) =>
    segments
      .filter(({ staffMemberId }) => !staffMemberId || staffMemberId === ownStaffId)
      .map(({ id, startAt, endAt }) => ({ id, workLabel: segmentWorkLabel(number), startAt, endAt })),
  );
}

/** The phone holds only works of its technician: whoever is on every one of them is the technician. */
function onlyOneOnAllWorks(works: readonly FieldWork[]): string | null {
  const [first = [], ...others] = works.map((work) => work.assignedStaffIds).filter((ids) => ids.length > 0);
  const shared = first.filter((id) => others.every((ids) => ids.includes(id)));
  return shared.length === 1 ? shared[0]! : null;
}

/** The device knows its own hours better than the cloud does. */
export function mergeOwnSegments(local: readonly OwnSegment[], server: readonly OwnSegment[]): OwnSegment[] {
  const known = new Set(local.map(({ id }) => id));
  return [...local, ...server.filter(({ id }) => !known.has(id))];
}

/** A night's work may begin on the day before, or end on the one after. */
export function serverSegmentsWindow(day: string, timeZone: string, lastDay = day): InstantRange | null {
  const [first, last] = [day, lastDay].map((one) => daysAround(one, -1, 2, timeZone));
  return first && last ? { from: first.from, to: last.to } : null;
}
