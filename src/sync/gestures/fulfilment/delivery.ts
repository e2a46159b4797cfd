import { orderItemVatRateToBasisPoints } from '../../../domain/money/vat-basis-points';
import { newId } from '../../../platform/random/new-id';
import { readDeliveryZones } from '../../../store/catalogue/readers/places';
import type { CatalogDeliveryZone } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';
import { readItems, removeItem, upsertItem } from '../../../store/orders/work-order-item';
import { settledCentsOf } from '../../../store/payments/collected-money';
import { setOrderDeliveryCommand, type Delivery } from '../../outbox/commands/order-commands';
import { changeOrder, rewriteOrder } from '../gesture';
import { refuseOrphanedDiscount } from '../lines/discount-guard';
import { nextSortIndex } from '../lines/line-places';
import { newLine } from '../lines/new-line';
import { customerLane } from './order-customer';

export type DeliveryRequest = Omit<Delivery, 'occurredAt' | 'waitsForLane'>;

export function doSetOrderDelivery(db: LocalDb, request: DeliveryRequest): void {
  const { orderId, locationId, addressId, deliveryZoneId } = request;
  changeOrder(db, orderId, undefined, (order, on, queue) => {
    const zone = readDeliveryZones(db, locationId).find(({ id }) => id === deliveryZoneId);
    // Whoever corrects a note for the courier changes no price: not that of a zone this till hasn't heard of, nor one that
    // the guest has paid.
    const isFeeSettled = zone === undefined || settledCentsOf(db, orderId) > 0;
    if (deliveryZoneId !== order.deliveryZoneId || !isFeeSettled) {
      const before = readItems(db, orderId);
      chargeDelivery(db, orderId, zone);
      refuseOrphanedDiscount('Delivery change', before, readItems(db, orderId));
    }
    rewriteOrder(db, order, on, {
      addressId: addressId === undefined ? order.addressId : addressId,
      deliveryStreet: request.street,
      deliveryHouseNumber: request.houseNumber,
      deliveryPostalCode: request.postalCode,
      deliveryCity: request.city,
      deliveryProvince: request.province,
      deliveryNotes: request.notes,
      deliveryZoneId,
    });
    const waitsForLane = addressId ? customerLane(db, order.customerId) : null;
    queue(setOrderDeliveryCommand({ ...request, occurredAt: on.occurredAt, waitsForLane }));
  });
}

/** Keeps one line with the zone's fee on the order, and none without a zone. */
function chargeDelivery(db: LocalDb, orderId: string, zone: CatalogDeliveryZone | undefined): void {
  const lines = readItems(db, orderId);
  const charged = lines.find(({ type, status }) => type === 'delivery_fee' && status !== 'deleted');
  if (zone === undefined) {
    if (charged) removeItem(db, charged.id);
    return;
  }
  const fee = {
    name: 'Consegna',
    unitPriceCents: zone.deliveryFeeCents,
    quantity: 1,
    vatRateBasisPoints: orderItemVatRateToBasisPoints(zone.vatRate),
  };
  const sortIndex = nextSortIndex(lines);
  upsertItem(
    db,
    charged ? { ...charged, ...fee } : newLine({ ...fee, id: newId(), orderId, type: 'delivery_fee', sortIndex }),
  );
}
