import type { WorkListItem as Work } from '../../../api/operations/works/works';
import { hoursLabel } from '../../../domain/works/labels/time-labels';
import { addressLine, staffNamesLabel, workTitle } from '../../../domain/works/labels/work-labels';
import { presentationOf } from '../../status/status-presentation';
import type { Tone } from '../../../ui/pages/pill';
import { dayTimeLabel, dayTimeOf } from '../calendar/time-of-work';
import type { WorkViewFilter } from '../home/view-filter';
import { groupFromToday, groupHeading, isUpcoming, type GroupHeading } from './from-today';

export interface WorkHeader extends GroupHeading {
  type: 'header';
  key: string;
}

export interface WorkRow {
  type: 'row';
  /** The work's id. */
  key: string;
  /** "#1041", or empty. */
  number: string;
  when: string;
  title: string;
  customer: string | null;
  isTask: boolean;
  address: string | null;
  staff: string | null;
  statusLabel: string;
  statusTone: Tone;
  hours: string;
}

export type WorkListItem = WorkHeader | WorkRow;

interface ListView {
  filter: Pick<WorkViewFilter, 'choice' | 'day'>;
  today: string;
  timeZone: string;
  customerNames: ReadonlyMap<string, string>;
}

/** Nothing was chosen, so what is over is left out. */
export const showsUpcomingOnly = ({ choice, day }: ListView['filter']) => choice === 'all' && day === 'all';

/** What the list shows of the cloud's answer, from top to bottom. */
export function workListItems(works: readonly Work[], { filter, today, timeZone, customerNames }: ListView) {
  const isShown = (work: Work) => {
    if (filter.day === 'unplanned') return !work.plannedStartAt;
    return !showsUpcomingOnly(filter) || isUpcoming(work, today, timeZone);
  };
  const newestFirst = filter.choice === 'done' || filter.choice === 'canceled';
  const groups = groupFromToday(works.filter(isShown), today, timeZone, newestFirst);
  return groups.flatMap((group): WorkListItem[] => [
    { type: 'header', key: `h:${group.day ?? 'unplanned'}`, ...groupHeading(group.day, today) },
    ...group.works.map((work) => rowOf(work, group.day, timeZone, customerNames)),
  ]);
}

function rowOf(work: Work, day: string | null, timeZone: string, names: ListView['customerNames']): WorkRow {
  const isTask = work.kind === 'TASK';
  const { label, tone } = presentationOf(work.status);
  return {
    type: 'row',
    key: work.id,
    number: work.number === null ? '' : `#${work.number}`,
    when: day === null ? 'Senza data' : dayTimeLabel(dayTimeOf(work, day, timeZone)),
    title: workTitle(work),
    customer: isTask ? 'Mansione' : (names.get(work.customerId ?? '') ?? null),
    isTask,
    address: addressLine(work.address),
    staff: staffNamesLabel(work.assignedStaff),
    statusLabel: label,
    statusTone: tone,
    hours: hoursLabel(work.totalSeconds),
  };
}
