import { useMemo, useState } from 'react';
import type { FieldSegment, FieldWork } from '../../../domain/works/field-work';
import type { DayTimeWindow } from '../../../domain/works/times/day-time';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import { useTill } from '../../../ui/navigation/till';
import { overlap, proposedHours } from '../../data/hours/overlaps';
import { mergeOwnSegments, ownSegments, serverSegmentsWindow } from '../../data/hours/own-segments';
import { useLocationFieldWorks, useMyStaffMemberId } from '../../data/on-device/use-field-works';
import { useMyWorkSegments } from '../../data/on-device/use-my-work-segments';
import { useNow } from '../../detail/use-now';
import { hoursOf, isEdited, ownHoursOf, windowOf, type BOUNDS, type HoursEdit } from './own-hours';

/** The hours to record or to correct, and the technician's others, which they may overlap. */
export function useHoursWindow(work: FieldWork, timeZone: string) {
  const { locationId } = useTill();
  const staffMemberId = useMyStaffMemberId(locationId);
  const works = useLocationFieldWorks(locationId);
  const onDevice = useMemo(
    () => ownSegments([work, ...works.filter(({ id }) => id !== work.id)], staffMemberId),
    [work, works, staffMemberId],
  );
  // Opened at the start of the work and taken up again at its end, it proposes the hours until then.
  const openedAt = useNow(null);
  const [edit, setEdit] = useState<HoursEdit | null>(null);
  const recorded = ownHoursOf(work, staffMemberId);
  const segment = edit ? work.segments.find(({ id }) => id === edit.segmentId) : recorded.at(-1);
  const otherPlans = works.filter(({ id }) => id !== work.id);
  const openedBeside = (others: typeof onDevice) =>
    segment && windowOf(segment, timeZone)
      ? segment
      : proposedHours(openedAt, timeZone, others, work.plannedStartAt, work.plannedEndAt, otherPlans);

  const openedDay = dayOfInstant(openedBeside(onDevice).startAt, timeZone)!;
  const inCloud = useMyWorkSegments(locationId, serverSegmentsWindow(openedDay, timeZone));
  const own = useMemo(() => mergeOwnSegments(onDevice, inCloud ?? []), [onDevice, inCloud]);

  const opened = openedBeside(own);
  const opening = windowOf(opened, timeZone)!;
  const shown: DayTimeWindow = { start: edit?.start ?? opening.start, end: edit?.end ?? opening.end };
  /** Null when the end doesn't come after the start. */
  const hours = hoursOf(shown, opened, timeZone);
  const isBeforeToday = ({ endAt }: Pick<FieldSegment, 'endAt'>) =>
    dayOfInstant(endAt, timeZone)! < dayOfInstant(openedAt, timeZone)!;
  return {
    openedAt,
    /** What the technician has told of this work before. */
    recorded,
    segment,
    own,
    shown,
    hours,
    /** Another visit, perhaps: only the technician knows. */
    isApart: segment !== undefined && hours !== null && !overlap(segment, hours),
    /** The work goes on, and nothing is told of today yet: neither before nor by moving older hours here. */
    isTodayUntold:
      work.status !== 'done' &&
      recorded.length > 0 &&
      recorded.every(isBeforeToday) &&
      (!segment || !hours || isBeforeToday(hours)),
    isChanged: isEdited(edit, opening),
    /** Null for new ones. */
    open: (segmentId: string | null) => setEdit({ segmentId }),
    change(bound: (typeof BOUNDS)[number], time: DayTimeWindow['start']): void {
      // Of hours that are only proposed, what was left alone is as much the technician's word as what was changed.
      const kept = segment ? edit : shown;
      setEdit({ ...kept, segmentId: segment?.id ?? null, [bound]: time });
    },
  };
}
