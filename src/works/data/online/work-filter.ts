import type { WorkFilterInput } from '../../../api/operations/works/works';
import { WorkKind } from '../../../api/schema-enums';
import { wallClockToInstant } from '../../../domain/time/wall-clock';
import { withoutContractFilters, type WorkListFilter } from '../../../domain/works/lists/work-list-filter';

export type WorkListKind = 'all' | 'interventions' | 'tasks';

const KINDS: Record<WorkListKind, WorkKind | undefined> = {
  all: undefined,
  interventions: WorkKind.Intervention,
  tasks: WorkKind.Task,
};

/** What a list asks of the cloud: only the conditions that are set. */
export function buildWorkFilter(
  filter: WorkListFilter,
  timeZone: string | null | undefined,
  canReadContract: boolean,
  kind: WorkListKind = 'interventions',
): WorkFilterInput {
  const wanted = canReadContract ? filter : withoutContractFilters(filter);
  const instantOf = (day: string, time: string) =>
    (timeZone && day && wallClockToInstant(`${day}T${time}`, timeZone)) || undefined;
  const chosen = <Item>(items: readonly Item[]) => (items.length > 0 ? [...items] : undefined);

  const input: WorkFilterInput = {
    kind: KINDS[kind],
    from: instantOf(wanted.from, '00:00:00.000'),
    to: instantOf(wanted.to, '23:59:59.999'),
    statuses: chosen(wanted.statuses),
    staffMemberIds: chosen(wanted.staffMemberIds),
    tagIds: chosen(wanted.tagIds),
    customerId: wanted.customerId || undefined,
    contractId: wanted.contractId || undefined,
    invoiced: wanted.notInvoiced ? false : undefined,
    hasContract: wanted.withoutContract ? false : undefined,
    overdue: wanted.overdue || undefined,
    search: wanted.search.trim() || undefined,
  };
  return Object.fromEntries(Object.entries(input).filter(([, value]) => value !== undefined));
}
