import { useMemo, useState } from 'react';
import type { FieldWork } from '../../../domain/works/field-work';
import { startHoursAt, type DayTimeWindow } from '../../../domain/works/times/day-time';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import { useTill } from '../../../ui/navigation/till';
import { leftOfEarlierPlan, movedAlong, overlap, proposedHours } from '../../data/hours/overlaps';
import { mergeOwnSegments, ownSegments, serverSegmentsWindow } from '../../data/hours/own-segments';
import { useLocationFieldWorks, useMyStaffMemberId } from '../../data/on-device/use-field-works';
import { useMyWorkSegments } from '../../data/on-device/use-my-work-segments';
import { useNow } from '../../detail/use-now';
import {
  hoursOf,
  isAskedForHours,
  isEdited,
  minutesOf,
  ownHoursOf,
  windowOf,
  type BOUNDS,
  type Hours,
  type HoursEdit,
} from './own-hours';

export type HoursPage = ReturnType<typeof useHoursWindow>;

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
  // A colleague who closes the work meanwhile takes nobody's answer away.
  const [status] = useState(work.status);
  const [edit, setEdit] = useState<HoursEdit | null>(null);
  const recorded = ownHoursOf(work, staffMemberId);
  const segment = edit ? work.segments.find(({ id }) => id === edit.segmentId) : recorded.at(-1);
  const otherPlans = works.filter(({ id }) => id !== work.id);
  /** The last ones are shown; before them, where it may have been either, what was planned for an earlier day. */
  function proposedBeside(others: typeof onDevice): [...Hours[], Hours] {
    if (segment && windowOf(segment, timeZone)) return [segment];
    const plan = recorded.length === 0 ? movedAlong(work, others) : work;
    const earlier = leftOfEarlierPlan(openedAt, timeZone, others, plan);
    // Of several days that are over nobody works today: the last of them is to be told.
    if (earlier && minutesOf(earlier) === 0 && !isToldOn(earlier)) return [earlier];
    const last = proposedHours(openedAt, timeZone, others, plan.plannedStartAt, plan.plannedEndAt, otherPlans);
    return earlier && recorded.length === 0 ? [earlier, last] : [last];
  }
  const isToldOn = ({ endAt }: Hours) =>
    recorded.some((hours) => dayOfInstant(hours.endAt, timeZone)! >= dayOfInstant(endAt, timeZone)!);

  const days = proposedBeside(onDevice).map(({ startAt }) => dayOfInstant(startAt, timeZone)!);
  const inCloud = useMyWorkSegments(locationId, serverSegmentsWindow(days[0]!, timeZone, days.at(-1)));
  const own = useMemo(() => mergeOwnSegments(onDevice, inCloud ?? []), [onDevice, inCloud]);

  const proposed = proposedBeside(own);
  const opened = proposed.at(-1)!;
  const opening = windowOf(opened, timeZone)!;
  const shown: DayTimeWindow = { start: edit?.start ?? opening.start, end: edit?.end ?? opening.end };
  /** Null when the end doesn't come after the start. */
  const hours = hoursOf(shown, opened, timeZone);
  const moved = segment && hours ? [{ ...segment, ...hours }] : [];
  return {
    openedAt,
    staffMemberId,
    /** What the technician has told of this work before. */
    recorded,
    segment,
    own,
    shown,
    hours,
    /** Only the technician knows which: none is taken for granted. */
    choices: proposed.length > 1 ? proposed.filter((choice) => minutesOf(choice) > 0) : [],
    isChosen: (choice: Hours) => edit !== null && !isEdited(edit, windowOf(choice, timeZone)!),
    /** Another visit, perhaps: only the technician knows. */
    isApart: segment !== undefined && hours !== null && !overlap(segment, hours),
    /** Older hours that are moved to today here are an answer too. */
    isAsked: isAskedForHours(
      { ...work, status, segments: [...work.segments, ...moved] },
      staffMemberId,
      timeZone,
      openedAt,
    ),
    /** New hours are, as soon as somebody has chosen or touched them. */
    isChanged: segment ? isEdited(edit, opening) : edit !== null,
    /** Null for new ones. */
    open: (segmentId: string | null, chosen?: Hours) =>
      setEdit({ segmentId, ...(chosen && windowOf(chosen, timeZone)) }),
    change(bound: (typeof BOUNDS)[number], time: DayTimeWindow['start']): void {
      // Of hours that are only proposed, what was left alone is as much the technician's word as what was changed.
      const kept = segment ? edit : shown;
      const changed = bound === 'start' ? startHoursAt(shown, time) : { end: time };
      setEdit({ ...kept, segmentId: segment?.id ?? null, ...changed });
    },
  };
}
