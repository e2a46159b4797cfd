import { counted } from '../../domain/counted';
import { formatEuro } from '../../ui/kit/text/euro';
import { NOTHING_FOUND } from '../list/order-rows';
import type { ChannelOrdersState } from './channel-orders-page';
import { countOrderDays, orderDayOf, type OrderDay } from './order-days';
import type { ChannelOrderRow } from './read-channel-orders';
import { asksCloud, countStatusFilters, filterByStatus, type StatusFilter } from './status-filters';

/** What the operator wants to see. */
export interface ListChoice {
  day: OrderDay;
  filter: StatusFilter;
  search: string;
}

function found(rows: readonly ChannelOrderRow[], search: string): readonly ChannelOrderRow[] {
  const needle = search.trim().toLowerCase();
  if (needle === '') return rows;
  return rows.filter(({ displayNumber, customerName }) =>
    `${displayNumber ?? ''} ${customerName ?? ''}`.toLowerCase().includes(needle),
  );
}

export function listView({ rows, now, progress }: ChannelOrdersState, { day, filter, search }: ListChoice) {
  const states = typeof progress === 'string' ? null : progress;
  const ofDay = rows.filter(({ sortAt }) => orderDayOf(sortAt, now) === day);
  const shown = found(filterByStatus(ofDay, filter, states, now), search);
  const cents = shown.reduce((sum, { totalCents }) => sum + totalCents, 0);
  return {
    dayCounts: countOrderDays(rows, now),
    statusCounts: countStatusFilters(ofDay, states, now),
    states,
    shown,
    /** Without the cloud nobody knows which orders are ready. */
    state: asksCloud(filter) && typeof progress === 'string' ? progress : ('ready' as const),
    summary: `${shown.length} di ${counted(ofDay.length, 'ordine', 'ordini')} · ${formatEuro(cents)}`,
  };
}

const EMPTY_DAYS: Readonly<Record<Exclude<OrderDay, 'today'>, string>> = {
  tomorrow: 'Nessun ordine per domani.',
  later: 'Nessun ordine per i prossimi giorni.',
};

/** What stands in place of the list when nothing is on it. */
export function emptyText({ day, filter, search }: ListChoice, nothingToday: string): { title: string; text?: string } {
  if (search.trim() !== '') return { title: NOTHING_FOUND };
  if (filter === 'kitchen') return { title: 'Nessun ordine da mandare in cucina.' };
  if (filter !== 'all') return { title: 'Nessun ordine in questo stato.' };
  if (day !== 'today') return { title: EMPTY_DAYS[day] };
  return { title: nothingToday, text: 'Quando arriva un ordine lo trovi qui. Puoi anche crearne uno adesso.' };
}
