import type { WorkListItem } from '../../../api/operations/works/works';

/** The works of each day, the earliest first. */
export type WorksByDay = ReadonlyMap<string, readonly WorkListItem[]>;

/** What every view of the calendar is drawn from. */
export interface PlannedWorks {
  byDay: WorksByDay;
  selected: string;
  today: string;
  customerNames: ReadonlyMap<string, string>;
  timeZone: string;
  onOpenWork: (workId: string) => void;
}

export const NO_WORKS: readonly WorkListItem[] = [];
