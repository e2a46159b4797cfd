import type { Instant } from './time-zone';

/** Whether the kitchen gets the order later than now. */
export const isScheduledOrder = (
  { kitchenReleaseAt }: { kitchenReleaseAt?: Date | string | null },
  now: Instant,
): boolean => new Date(kitchenReleaseAt ?? NaN).getTime() > Number(now);
