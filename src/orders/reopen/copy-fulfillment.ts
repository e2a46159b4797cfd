import { SalesChannel } from '../../api/schema-enums';
import { readDeliveryZones } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import type { WorkOrder } from '../../store/orders/work-order';
import { houseNow, isHouseTimeSure } from '../../store/server-clock';
import { doSetOrderDelivery } from '../../sync/gestures/fulfilment/delivery';
import { doSetOrderPickup } from '../../sync/gestures/fulfilment/order-customer';

const saysSomething = (facts: object) => Object.values(facts).some((fact) => fact !== null);

/** Who fetches the new order, or where it is taken, as it was for the old one. */
export function copyFulfillment(db: LocalDb, old: WorkOrder, orderId: string): void {
  const { locationId, channel, customerId, customerName, customerPhone, scheduledAt } = old;
  if (channel !== SalesChannel.Takeaway && channel !== SalesChannel.Delivery) return;
  // Yesterday's hour would make the new order late before it has begun.
  const isOver = isHouseTimeSure() && Date.parse(scheduledAt ?? '') <= houseNow().getTime();
  const pickup = { customerId, customerName, customerPhone, scheduledAt: isOver ? null : scheduledAt };
  if (saysSomething(pickup)) doSetOrderPickup(db, { orderId, locationId, ...pickup });

  if (channel !== SalesChannel.Delivery) return;
  const isServed = readDeliveryZones(db, locationId).some(
    ({ id, archivedAt }) => id === old.deliveryZoneId && archivedAt === null,
  );
  const address = {
    addressId: old.addressId,
    street: old.deliveryStreet,
    houseNumber: old.deliveryHouseNumber,
    postalCode: old.deliveryPostalCode,
    city: old.deliveryCity,
    province: old.deliveryProvince,
    notes: old.deliveryNotes,
    // The cloud refuses a zone that is gone, and everything behind it would wait.
    deliveryZoneId: isServed ? old.deliveryZoneId : null,
  };
  if (saysSomething(address)) doSetOrderDelivery(db, { orderId, locationId, ...address });
}
