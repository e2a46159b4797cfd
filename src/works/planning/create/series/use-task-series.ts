import { workErrorText } from '../../../../sync/refusals/work-error-text';
import type { RemoteQueryState } from '../../../../ui/remote/use-remote-query';
import { useTill } from '../../../../ui/navigation/till';
import { usePreviewRecurringWorks } from '../../../data/online/use-works';
import type { TaskDraft } from './task-input';
import { buildTaskSeriesInput, SERIES_PROBLEM_TEXT, type BuiltTaskSeries, type TaskSeriesDraft } from './task-series';

export interface TaskSeriesState {
  built: BuiltTaskSeries;
  preview: RemoteQueryState<string[]>;
  /** When each task would begin; null until the cloud has said so. */
  dates: readonly string[] | null;
  /** There is something to create. */
  ready: boolean;
  /** Asks the cloud again. */
  refetch: () => Promise<void>;
}

interface WantedSeries {
  draft: TaskDraft;
  series: TaskSeriesDraft;
  /** Off for a task that is done once: then the cloud isn't asked. */
  repeats: boolean;
  timeZone: string;
}

export function useTaskSeries({ draft, series, repeats, timeZone }: WantedSeries): TaskSeriesState {
  const built = buildTaskSeriesInput(draft, series, timeZone);
  const rule = repeats && built.ok ? built.input.rule : null;
  const { state: preview, refetch } = usePreviewRecurringWorks(useTill().locationId, rule);
  const dates = rule && preview.status === 'ready' ? preview.data : null;
  return { built, preview, dates, ready: dates !== null && dates.length > 0, refetch };
}

/** Why the series can't be created now; null when it can. */
export function taskSeriesBlockedReason({ built, preview, dates }: TaskSeriesState): string | null {
  if (!built.ok) return SERIES_PROBLEM_TEXT[built.problem];
  if (preview.status === 'error') return workErrorText(preview.error);
  if (dates === null) return 'Sto leggendo le date che la serie creerebbe…';
  return dates.length === 0 ? 'Queste scelte non producono nessuna occorrenza.' : null;
}
