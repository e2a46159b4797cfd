import type { CreateRecurringWorksInput } from '../../../../api/operations/works/work-changes';
import type { WorkRecurrenceRuleInput } from '../../../../api/operations/works/work-planning';
import { RecurrenceEndMode, RecurrenceFrequency } from '../../../../api/schema-enums';
import { DAY_MS } from '../../../../domain/time/time-zone';
import { readUtcText } from '../../../../domain/time/wall-clock';
import { longDayLabel } from '../../../../domain/works/labels/day-labels';
import { wallDiffMinutes, wallToInstant, type DayTime } from '../../../../domain/works/times/day-time';
import { dayOfInstant } from '../../../../domain/works/times/days-in-zone';
import { taskTemplate, type TaskDraft } from './task-input';

/** How a task repeats. Numbers are held as they are typed. */
export interface TaskSeriesDraft {
  frequency: RecurrenceFrequency;
  interval: string;
  endMode: RecurrenceEndMode;
  count: string;
  /** The last day; empty while none is chosen. */
  endDate: string;
}

export const DEFAULT_TASK_SERIES: TaskSeriesDraft = {
  frequency: RecurrenceFrequency.Weekly,
  interval: '1',
  endMode: RecurrenceEndMode.Count,
  count: '10',
  endDate: '',
};

/** The cloud creates no more at once. */
const MAX_OCCURRENCES = 200;

export const SERIES_PROBLEM_TEXT = {
  start_missing: "Scegli il giorno d'inizio: la serie parte da lì.",
  interval_invalid: '«Ogni» deve essere un numero intero, almeno uno.',
  duration_invalid: "L'ora di fine deve essere dopo quella di inizio.",
  count_invalid: 'Il numero di volte deve essere almeno uno.',
  count_over_cap: `Al massimo ${MAX_OCCURRENCES} occorrenze per serie. Accorciala, o falla meno frequente.`,
  end_date_missing: 'Indica in che giorno si ferma la serie.',
  end_date_before_start: "L'ultimo giorno è prima dell'inizio.",
} as const;

type SeriesProblem = keyof typeof SERIES_PROBLEM_TEXT;

export type BuiltTaskSeries = { ok: true; input: CreateRecurringWorksInput } | { ok: false; problem: SeriesProblem };

function countingNumber(text: string): number | null {
  const value = Number(text);
  return Number.isSafeInteger(value) && value >= 1 ? value : null;
}

export function buildTaskSeriesInput(draft: TaskDraft, series: TaskSeriesDraft, timeZone: string): BuiltTaskSeries {
  const { start, end } = draft;
  const startAt = start && wallToInstant(start, timeZone);
  if (!start || !startAt) return { ok: false, problem: 'start_missing' };
  const interval = countingNumber(series.interval);
  if (interval === null) return { ok: false, problem: 'interval_invalid' };
  const durationMinutes = end ? wallDiffMinutes(start, end) : undefined;
  if (durationMinutes !== undefined && durationMinutes < 1) return { ok: false, problem: 'duration_invalid' };
  const last = END[series.endMode](series, start, timeZone);
  if (typeof last === 'string') return { ok: false, problem: last };
  const { frequency, endMode } = series;
  const rule = { startAt, frequency, interval, endMode, durationMinutes, ...last };
  return { ok: true, input: { rule, template: taskTemplate(draft) } };
}

type SeriesEnd = Pick<WorkRecurrenceRuleInput, 'count' | 'endDate'> | SeriesProblem;

const END: Record<RecurrenceEndMode, (series: TaskSeriesDraft, start: DayTime, timeZone: string) => SeriesEnd> = {
  count(series) {
    const count = countingNumber(series.count);
    if (count === null) return 'count_invalid';
    return count > MAX_OCCURRENCES ? 'count_over_cap' : { count };
  },
  date(series, start, timeZone) {
    if (!series.endDate) return 'end_date_missing';
    if (series.endDate < start.day) return 'end_date_before_start';
    const endDate = seriesEndDayToInstant(series.endDate, timeZone);
    return endDate === null ? 'end_date_missing' : { endDate };
  },
};

/** An instant that lies within the day on the location's calendar, wherever in the world that is. */
export function seriesEndDayToInstant(day: string, timeZone: string): string | null {
  const midnight = readUtcText(`${day}T00:00:00.000Z`);
  if (midnight === null) return null;
  const noon = new Date(midnight + DAY_MS / 2);
  const dayThere = dayOfInstant(noon, timeZone)!;
  if (dayThere === day) return noon.toISOString();
  return new Date(dayThere > day ? midnight : midnight + DAY_MS - 1).toISOString();
}

/** Of at least one date. */
export function seriesSummary(dates: readonly string[], timeZone: string): string {
  const dayOf = (instant: string | undefined) => longDayLabel(dayOfInstant(instant, timeZone) ?? '');
  const first = dayOf(dates[0]);
  if (dates.length === 1) return `Verrà creata 1 mansione, ${first}.`;
  return `Verranno create ${dates.length} mansioni. Da ${first} a ${dayOf(dates.at(-1))}.`;
}
