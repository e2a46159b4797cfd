import type { FulfillmentState } from '../../api/operations/orders/channel-fulfillment';
import type { Badge } from '../../ui/pages/list/list-row';
import { awaitsKitchen } from './kitchen-time';
import type { AwayChannel, ChannelOrderRow } from './read-channel-orders';
import type { FulfillmentStates } from './read-fulfillment';

export type StatusFilter = FulfillmentState | 'all' | 'kitchen';

const FILTERS: readonly { id: StatusFilter; label: string }[] = [
  { id: 'all', label: 'Tutti' },
  { id: 'kitchen', label: 'Da mandare in cucina' },
  { id: 'preparing', label: 'In preparazione' },
  { id: 'ready', label: 'Pronti' },
  { id: 'out', label: 'In consegna' },
  { id: 'done', label: 'Consegnati' },
];

/** Nobody sets out with an order that is fetched. */
export const statusFilters = (channel: AwayChannel) =>
  FILTERS.filter(({ id }) => id !== 'out' || channel === 'delivery');

export const FULFILLMENT_BADGE: Readonly<Record<FulfillmentState, Badge>> = {
  preparing: { label: 'In preparazione', tone: 'warning' },
  ready: { label: 'Pronto', tone: 'success' },
  out: { label: 'In consegna', tone: 'info' },
  done: { label: 'Consegnato', tone: 'neutral' },
};

type Counted = Pick<ChannelOrderRow, 'id' | 'kitchenNotSent' | 'kitchenReleaseAt'>;

/** The till can tell the first two by itself. */
export const asksCloud = (filter: StatusFilter): filter is FulfillmentState => filter !== 'all' && filter !== 'kitchen';

export function filterByStatus<Row extends Counted>(
  rows: readonly Row[],
  filter: StatusFilter,
  states: FulfillmentStates | null,
  now: Date,
): readonly Row[] {
  if (filter === 'kitchen') return rows.filter((row) => awaitsKitchen(row, now));
  if (!asksCloud(filter) || states === null) return rows;
  return rows.filter(({ id }) => states.get(id) === filter);
}

/** What isn't known has no count. */
export function countStatusFilters(
  rows: readonly Counted[],
  states: FulfillmentStates | null,
  now: Date,
): Partial<Record<StatusFilter, number>> {
  const known = FILTERS.filter(({ id }) => states !== null || !asksCloud(id));
  return Object.fromEntries(known.map(({ id }) => [id, filterByStatus(rows, id, states, now).length]));
}
