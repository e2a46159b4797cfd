import type { OrderRecord } from '../orders/records';
import type { CloudState } from '../state';

export const openOrderAt = (state: CloudState, tableId: string): OrderRecord | undefined =>
  state.orders.where('tableId', tableId).find(({ status }) => status === 'open');
