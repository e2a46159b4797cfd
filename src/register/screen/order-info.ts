import type { OrderInfo } from '../../checkout/order-info/order-info';
import { orderNumberText } from '../../orders/order-texts';
import { TILL_CHANNEL } from '../../store/catalogue/kinds';
import { readDeliveryZones } from '../../store/catalogue/readers/places';
import type { RegisterPage } from './register-page';
import type { RegisterState } from './register-state';
import type { OrderLoyalty } from './use-order-loyalty';

interface InfoSources {
  page: RegisterPage;
  state: RegisterState;
  /** Where the order is. */
  place: string;
  loyalty: OrderLoyalty | null;
  inBar: boolean;
}

/** What the panel and the dialog about the order in front tell. */
export function orderInfo({ page, state, place, loyalty, inBar }: InfoSources): OrderInfo {
  const { order, laneWedged } = state.snapshot;
  const channel = order?.channel ?? TILL_CHANNEL;
  const zoneId = channel === 'delivery' ? order!.deliveryZoneId : null;
  const zones = zoneId === null ? [] : readDeliveryZones(page.db, order!.locationId);
  return {
    place,
    number: orderNumberText(order?.displayNumber ?? null),
    wedged: laneWedged,
    inBar,
    channel,
    fulfillment: channel === TILL_CHANNEL ? null : order,
    zoneName: zones.find(({ id }) => id === zoneId)?.name ?? null,
    customerName: loyalty?.customerName ?? null,
    points: loyalty?.points.balance ?? null,
  };
}
