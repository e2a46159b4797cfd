import type { WorkOrder } from '../../../store/orders/work-order';

/** What a look across the room should tell of a table. */
export type TableTone = 'free' | 'active' | 'paying';

/** The tone of a table with these open orders. It pays once the cloud has seen money of one of them. */
export function tableTone(openOrders: readonly Pick<WorkOrder, 'paidCents'>[]): TableTone {
  if (openOrders.length === 0) return 'free';
  return openOrders.some(({ paidCents }) => (paidCents ?? 0) > 0) ? 'paying' : 'active';
}
