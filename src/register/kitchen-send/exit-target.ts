import type { WorkOrder } from '../../store/orders/work-order';

export type ExitTarget = 'takeaway' | 'delivery' | 'counter' | 'floor';

type PlacedOrder = Pick<WorkOrder, 'channel' | 'tableId'>;

/** Where orders like this one are found when the register is done with it. */
export function registerExitTarget({ channel, tableId }: PlacedOrder): ExitTarget {
  if (channel === 'takeaway' || channel === 'delivery') return channel;
  return tableId === null ? 'counter' : 'floor';
}

/** Null for the counter, where the next order begins on the same page. */
export function registerExitAfterSend(order: PlacedOrder): Exclude<ExitTarget, 'counter'> | null {
  const target = registerExitTarget(order);
  return target === 'counter' ? null : target;
}
