import { formatWeekdayDay, isSameLocalDay } from '../../domain/customers/fulfilment-texts';
import { clockTime } from '../../domain/time/clock-time';
import { isScheduledOrder } from '../../domain/time/scheduled-order';
import type { ChannelOrderRow } from './read-channel-orders';

type Release = Pick<ChannelOrderRow, 'kitchenReleaseAt'>;

export const awaitsKitchen = (row: Release & Pick<ChannelOrderRow, 'kitchenNotSent'>, now: Date): boolean =>
  row.kitchenNotSent || isScheduledOrder(row, now);

/** When a scheduled order reaches the kitchen; null for any other. */
const releaseOf = (row: Release, now: Date) => (isScheduledOrder(row, now) ? row.kitchenReleaseAt : null);

/** Told where it isn't the hour that the row shows anyway. */
export function kitchenTimeLabel(row: Release & Pick<ChannelOrderRow, 'sortAt'>, now: Date): string | null {
  const release = releaseOf(row, now);
  if (!release) return null;
  const time = clockTime(release);
  if (row.sortAt === null) return `cucina ${time}`;
  const day = new Date(release);
  if (!isSameLocalDay(day, new Date(row.sortAt))) return `cucina ${formatWeekdayDay(day)} ${time}`;
  return time === clockTime(row.sortAt) ? null : `cucina ${time}`;
}

export function awaitingKitchenBadge(row: Release, now: Date): string {
  const release = releaseOf(row, now);
  if (!release) return 'Da mandare in cucina';
  const day = new Date(release);
  const time = clockTime(release);
  return isSameLocalDay(day, now) ? `Cucina alle ${time}` : `Cucina ${formatWeekdayDay(day)} alle ${time}`;
}
