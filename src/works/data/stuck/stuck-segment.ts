import { isRecord } from '../../../domain/json';
import type { FieldWork } from '../../../domain/works/field-work';
import { clockLabel, wallOfInstant } from '../../../domain/works/times/day-time';
import type { LocalDb } from '../../../store/local-db';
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
  const [start, end] = [wallOfInstant(startAt, timeZone), wallOfInstant(endAt, timeZone)];
  if (!startAt || !endAt || !start || !end) return null;
  return { startAt, endAt, label: `${clockLabel(start.minutes)}–${clockLabel(end.minutes)}` };
}
