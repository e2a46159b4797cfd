import { useMemo, useState } from 'react';
import type { FieldWork } from '../../../domain/works/field-work';
import type { DayTimeWindow } from '../../../domain/works/times/day-time';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import { houseNow } from '../../../store/server-clock';
import { useTill } from '../../../ui/navigation/till';
import { overlap, proposedHours } from '../../data/hours/overlaps';
import { mergeOwnSegments, ownSegments, serverSegmentsWindow } from '../../data/hours/own-segments';
import { useLocationFieldWorks, useMyStaffMemberId } from '../../data/on-device/use-field-works';
import { useMyWorkSegments } from '../../data/on-device/use-my-work-segments';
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
  const [openedAt] = useState(() => houseNow());
  const [edit, setEdit] = useState<HoursEdit | null>(null);
  const recorded = ownHoursOf(work, staffMemberId);
  const segment = edit ? work.segments.find(({ id }) => id === edit.segmentId) : recorded.at(-1);
  const openedBeside = (others: typeof onDevice) =>
    segment && windowOf(segment, timeZone) ? segment : proposedHours(openedAt, timeZone, others, work.plannedStartAt);

  const [asked] = useState(() =>
    serverSegmentsWindow(dayOfInstant(openedBeside(onDevice).startAt, timeZone)!, timeZone),
  );
  const inCloud = useMyWorkSegments(locationId, asked);
  const own = useMemo(() => mergeOwnSegments(onDevice, inCloud ?? []), [onDevice, inCloud]);

  const opened = openedBeside(own);
  const opening = windowOf(opened, timeZone)!;
  const shown: DayTimeWindow = { start: edit?.start ?? opening.start, end: edit?.end ?? opening.end };
  /** Null when the end doesn't come after the start. */
  const hours = hoursOf(shown, opened, timeZone);
  return {
    /** What the technician has told of this work before. */
    recorded,
    segment,
    own,
    shown,
    hours,
    /** Another visit, perhaps: only the technician knows. */
    isApart: segment !== undefined && hours !== null && !overlap(segment, hours),
    isChanged: isEdited(edit, opening),
    open: (segmentId: string) => setEdit({ segmentId }),
    change(bound: (typeof BOUNDS)[number], time: DayTimeWindow['start']): void {
      // Of hours that are only proposed, what was left alone is as much the technician's word as what was changed.
      const kept = segment ? edit : shown;
      setEdit({ ...kept, segmentId: segment?.id ?? null, [bound]: time });
    },
  };
}
