import type { RemoteSegment, RemoteWork } from '../../../../../api/operations/works/works';
import type { FieldWork } from '../../../../../domain/works/field-work';
import { dayHeading, shortDayLabel } from '../../../../../domain/works/labels/day-labels';
import { timeRangeLabel } from '../../../../../domain/works/labels/time-labels';
import { staffNamesLabel } from '../../../../../domain/works/labels/work-labels';
import { unbilledHours } from '../../../../../domain/works/billed-hours';
import { staffWithoutHours } from '../../../../compile/hours/own-hours';
import type { BilledHours } from '../../../../data/online/work-mutations';
import { addDays } from '../../../../../domain/works/times/calendar-days';
import { clockOfInstant, dayOfInstant, type GivenInstant } from '../../../../../domain/works/times/days-in-zone';

export interface HourRow {
  segment: RemoteSegment;
  day: string;
  range: string;
  duration: string;
  /** Whose hours they are; empty while nobody knows. */
  who: string;
  /** What bills them; empty while nothing does. */
  service: string;
}

type Period = Pick<RemoteSegment, 'startAt' | 'endAt'>;

export function segmentSeconds({ startAt, endAt }: Period): number {
  const seconds = Math.round((Date.parse(endAt) - Date.parse(startAt)) / 1000);
  return seconds > 0 ? seconds : 0;
}

/** "1 h 30 m" */
export function durationLabel(seconds: number): string {
  const minutes = Math.max(0, Math.round(seconds / 60));
  return `${Math.floor(minutes / 60)} h ${minutes % 60} m`;
}

const togetherLabel = (segments: readonly Period[]): string =>
  durationLabel(segments.reduce((sum, segment) => sum + segmentSeconds(segment), 0));

/** The hours that nothing bills though something should. */
export function unbilledText({ lines, segments }: Pick<RemoteWork, 'lines' | 'segments'>): string | null {
  const unbilled = unbilledHours(lines, segments);
  if (unbilled.length === 0) return null;
  return `${togetherLabel(unbilled)} non sono su nessun servizio: tocca le ore in Cronologia e scegli quale.`;
}

/** Whom the office may still have to ask, once a colleague has told their own hours and closed the work. */
export function withoutHoursText(work: Pick<FieldWork, 'assignedStaff' | 'segments' | 'status'>): string | null {
  const names = work.status === 'done' && work.segments.length > 0 && staffNamesLabel(staffWithoutHours(work));
  return names ? `Ancora senza ore: ${names}` : null;
}

export const billedText = ({ segments, service }: BilledHours): string =>
  `Le ore già registrate (${togetherLabel(segments)}) ora sono su «${service}».`;

export function relativeDayLabel(instant: GivenInstant, now: GivenInstant, timeZone: string): string {
  const [day, today] = [dayOfInstant(instant, timeZone), dayOfInstant(now, timeZone)];
  if (day === null || today === null) return '';
  if (day === today) return 'Oggi';
  if (day === addDays(today, 1)) return 'Domani';
  if (day === addDays(today, -1)) return 'Ieri';
  const heading = dayHeading(day);
  return heading.charAt(0).toUpperCase() + heading.slice(1);
}

/** The latest first. */
export const hourRows = (
  { segments, lines }: Pick<RemoteWork, 'lines' | 'segments'>,
  names: ReadonlyMap<string, string>,
  now: GivenInstant,
  timeZone: string,
): HourRow[] =>
  segments
    .toSorted((one, other) => Date.parse(other.startAt) - Date.parse(one.startAt))
    .map((segment) => ({
      segment,
      day: relativeDayLabel(segment.startAt, now, timeZone),
      range: timeRangeLabel(segment.startAt, segment.endAt, timeZone),
      duration: durationLabel(segmentSeconds(segment)),
      who: names.get(segment.staffMemberId) ?? '',
      service: lines.find(({ id }) => id === segment.workProductId)?.name ?? '',
    }));

/** "7 mar 2025, 09:30" */
export function timeStamp(instant: GivenInstant, timeZone: string): string {
  const day = dayOfInstant(instant, timeZone);
  return day ? `${shortDayLabel(day)} ${day.slice(0, 4)}, ${clockOfInstant(instant, timeZone)}` : '';
}
