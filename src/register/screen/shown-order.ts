import { COUNTER_COVERS } from '../../orders/create-order-for';
import { TILL_CHANNEL } from '../../store/catalogue/kinds';
import { OPEN_ORDER_STATUS, type WorkOrder } from '../../store/orders/work-order';
import type { RegisterPage } from './register-page';

/** What the page draws of an order. */
export type ShownOrder = Pick<
  WorkOrder,
  'locationId' | 'tableId' | 'channel' | 'people' | 'status' | 'displayNumber' | 'note' | 'customerId'
>;

/** The order in front. At the counter, before anybody has begun it, that is one that stands nowhere. */
export function shownOrder({ state, locationId }: RegisterPage): ShownOrder | null {
  const { order } = state.snapshot;
  if (state.hasOrder || order || locationId === null) return order;
  return {
    locationId,
    tableId: null,
    channel: TILL_CHANNEL,
    people: COUNTER_COVERS,
    status: OPEN_ORDER_STATUS,
    displayNumber: null,
    note: null,
    customerId: null,
  };
}
