import type { WorkCapabilities } from '../../../domain/works/capabilities';
import {
  resolveWorkCreateAction,
  type WorkCreateAction,
  type WorkListKind,
} from '../../../domain/works/lists/create-action';
import { EMPTY_WORK_FILTER, type WorkListFilter } from '../../../domain/works/lists/work-list-filter';
import { addDays, weekDays } from '../../../domain/works/times/calendar-days';
import { WORK_STATUS_ORDER, type WorkStatus } from '../../../domain/works/work-status';

export type StatusChoice = 'all' | 'overdue' | WorkStatus;
export type DayChoice = 'all' | 'today' | 'tomorrow' | 'week' | 'unplanned';

/** What the operator chose to see. */
export interface WorkViewFilter {
  search: string;
  choice: StatusChoice;
  kind: WorkListKind;
  /** Only lists go by it. */
  day: DayChoice;
}

export const INITIAL_VIEW_FILTER: WorkViewFilter = { search: '', choice: 'all', kind: 'all', day: 'all' };

/** Two days, both within. */
export interface DayRange {
  from: string;
  to: string;
}

const OPEN_STATUSES = WORK_STATUS_ORDER.filter((status) => status !== 'done' && status !== 'canceled');

type Reads = Pick<WorkCapabilities, 'readInterventions' | 'readTasks'>;

export const canChooseKind = ({ readInterventions, readTasks }: Reads): boolean => readInterventions && readTasks;

export function effectiveKind(chosen: WorkListKind, reads: Reads): WorkListKind {
  if (canChooseKind(reads)) return chosen;
  return reads.readTasks ? 'tasks' : 'interventions';
}

export const createActionFor = (
  kind: WorkListKind,
  { create, createTask }: Pick<WorkCapabilities, 'create' | 'createTask'>,
): WorkCreateAction => resolveWorkCreateAction(kind, { interventions: create, tasks: createTask });

const RANGES: Partial<Record<DayChoice, (today: string) => DayRange>> = {
  today: (today) => ({ from: today, to: today }),
  tomorrow: (today) => ({ from: addDays(today, 1), to: addDays(today, 1) }),
  week(today) {
    const days = weekDays(today);
    return { from: days[0]!, to: days[6]! };
  },
};

export const dayRange = (choice: DayChoice, today: string): DayRange | null => RANGES[choice]?.(today) ?? null;

export const statusesOf = (choice: StatusChoice): readonly WorkStatus[] =>
  choice === 'all' || choice === 'overdue' ? [] : [choice];

/** Without any choice a list holds what is still to be done; of a day it holds everything. */
export function listFormState({ search, choice, day }: WorkViewFilter, today: string): WorkListFilter {
  return {
    ...EMPTY_WORK_FILTER,
    ...dayRange(day, today),
    search,
    statuses: choice === 'all' && day === 'all' ? OPEN_STATUSES : statusesOf(choice),
    overdue: choice === 'overdue',
  };
}

export const calendarFormState = ({ search, choice }: WorkViewFilter, range: DayRange): WorkListFilter => ({
  ...EMPTY_WORK_FILTER,
  ...range,
  search,
  statuses: statusesOf(choice),
  overdue: choice === 'overdue',
});
