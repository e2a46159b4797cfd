import type { ChannelOrderRow } from './read-channel-orders';

export const ORDER_DAYS = [
  { id: 'today', label: 'Oggi' },
  { id: 'tomorrow', label: 'Domani' },
  { id: 'later', label: 'Più avanti' },
] as const;
export type OrderDay = (typeof ORDER_DAYS)[number]['id'];

const midnightAfter = (now: Date, days: number) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() + days).getTime();

/** What is late, or has no time yet, is for today. */
export function orderDayOf(sortAt: string | null, now: Date): OrderDay {
  const due = Date.parse(sortAt ?? '');
  if (Number.isNaN(due) || due < midnightAfter(now, 1)) return 'today';
  return due < midnightAfter(now, 2) ? 'tomorrow' : 'later';
}

export function countOrderDays(
  rows: readonly Pick<ChannelOrderRow, 'sortAt'>[],
  now: Date,
): Readonly<Record<OrderDay, number>> {
  const counts = { today: 0, tomorrow: 0, later: 0 };
  for (const { sortAt } of rows) counts[orderDayOf(sortAt, now)] += 1;
  return counts;
}
