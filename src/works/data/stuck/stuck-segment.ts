/*
 * Works out which hours a stuck command is about, from two sources: the command's own variables
 * and the copy of the work on the device. Segment id and location come from the command, the zone
 * from the location, and each end of the period from whichever source has it. Without a segment id
 * the whole result is null; without usable ends only the period is.
 */
import { isRecord } from '../../../domain/json';
import type { FieldWork } from '../../../domain/works/field-work';
import { periodLabel } from '../../../domain/works/labels/time-labels';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import type { LocalDb } from '../../../store/local-db';
import { houseNow } from '../../../store/server-clock';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import { segmentIdOf } from '../gestures/segment-commands';
import type { StuckCommand } from './stuck-commands';

/** The hours that a stuck command speaks of. */
export interface StuckSegment {
  id: string;
  workId: string;
  workLabel: string;
  locationId: string;
  timeZone: string;
  /** Null when neither the command nor this device knows both of its ends. */
  period: { startAt: string; endAt: string; label: string } | null;
}

interface StuckWork {
  id: string;
  title: string;
  /** Null when it isn't on the device. */
  copy: FieldWork | null;
}

export function stuckSegmentOf(db: LocalDb, { kind, variables }: StuckCommand, work: StuckWork): StuckSegment | null {
  const id = segmentIdOf(kind, variables);
  if (id === null || !isRecord(variables)) return null;
  const locationId = typeof variables.locationId === 'string' ? variables.locationId : '';
  const timeZone = readLocationTimeZone(db, locationId);
  const input = isRecord(variables.input) ? variables.input : {};
  const known = work.copy?.segments.find((segment) => segment.id === id);
  // Each end is looked up by itself, and the command's wins: with only `endAt` in the input, the
  // start is still that of the device's copy.
  const instantOf = (end: 'startAt' | 'endAt') => (typeof input[end] === 'string' ? input[end] : known?.[end]);
  return {
    id,
    workId: work.id,
    workLabel: work.copy?.number == null ? work.title : `#${work.copy.number}`,
    locationId,
    timeZone,
    period: periodOf(instantOf('startAt'), instantOf('endAt'), timeZone),
  };
}

export function periodOf(
  startAt: string | undefined,
  endAt: string | undefined,
  timeZone: string,
): StuckSegment['period'] {
  // An empty string counts as a missing end, and an instant that yields no day in the zone gives
  // null before a label is made.
  if (!startAt || !endAt || !dayOfInstant(startAt, timeZone) || !dayOfInstant(endAt, timeZone)) return null;
  return { startAt, endAt, label: periodLabel({ startAt, endAt }, timeZone, houseNow()) };
}
