import { clockOfInstant, dayOfInstant } from '../../../domain/works/times/days-in-zone';
import { spanOf, type PlannedRecord } from './time-grid';

/** How much of a day a work takes. */
export type DayTime =
  | { kind: 'allDay' }
  | { kind: 'range'; from: string; to: string | null }
  | { kind: 'until'; to: string };

const ALL_DAY: DayTime = { kind: 'allDay' };

export function dayTimeOf(work: PlannedRecord, day: string, timeZone: string): DayTime {
  const span = spanOf(work);
  if (!span) return ALL_DAY;
  const dayAt = (time: number) => dayOfInstant(new Date(time), timeZone) ?? day;
  const clockAt = (time: number) => clockOfInstant(new Date(time), timeZone);
  const [first, last] = [dayAt(span.startMs), dayAt(span.endMs - 1)];
  if (first === last) {
    return { kind: 'range', from: clockAt(span.startMs), to: work.plannedEndAt ? clockAt(span.endMs) : null };
  }
  if (day === first) return { kind: 'range', from: clockAt(span.startMs), to: null };
  return day === last ? { kind: 'until', to: clockAt(span.endMs) } : ALL_DAY;
}

export function dayTimeLabel(time: DayTime): string {
  if (time.kind === 'allDay') return 'Tutto il giorno';
  if (time.kind === 'until') return `fino alle ${time.to}`;
  return time.to === null ? time.from : `${time.from} – ${time.to}`;
}
