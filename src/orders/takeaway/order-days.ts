import { businessDayBoundsUtc, businessDayOf } from '../../domain/time/business-day';
import { houseZone } from '../../domain/time/house-zone';
import type { ChannelOrderRow } from './read-channel-orders';

export const ORDER_DAYS = [
  { id: 'today', label: 'Oggi' },
  { id: 'tomorrow', label: 'Domani' },
  { id: 'later', label: 'Più avanti' },
] as const;
export type OrderDay = (typeof ORDER_DAYS)[number]['id'];

/** What is late, or has no time yet, is for today; and so is what is wanted after midnight, but before the night ends. */
export function orderDayOf(sortAt: string | null, now: Date): OrderDay {
  const due = Date.parse(sortAt ?? '');
  const tonightEnds = businessDayBoundsUtc(businessDayOf(now, houseZone()), houseZone()).endUtc;
  if (Number.isNaN(due) || due < tonightEnds.getTime()) return 'today';
  return businessDayOf(due, houseZone()) === businessDayOf(tonightEnds, houseZone()) ? 'tomorrow' : 'later';
}

export function countOrderDays(
  rows: readonly Pick<ChannelOrderRow, 'sortAt'>[],
  now: Date,
): Readonly<Record<OrderDay, number>> {
  const counts = { today: 0, tomorrow: 0, later: 0 };
  for (const { sortAt } of rows) counts[orderDayOf(sortAt, now)] += 1;
  return counts;
}
