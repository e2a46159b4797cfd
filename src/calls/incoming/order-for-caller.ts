import { SalesChannel } from '../../api/schema-enums';
import { suggestZone } from '../../domain/customers/delivery';
import { createOrderFor } from '../../orders/create-order-for';
import { recognizeCaller } from '../../store/calls/callers';
import { readDeliveryZones } from '../../store/catalogue/readers/places';
import { readAllAddresses } from '../../store/customers/addresses';
import type { LocalDb } from '../../store/local-db';
import { doSetOrderDelivery } from '../../sync/gestures/fulfilment/delivery';
import { doSetOrderPickup } from '../../sync/gestures/fulfilment/order-customer';

interface NewCallerOrder {
  locationId: string;
  phoneNumber: string;
  channel: typeof SalesChannel.Takeaway | typeof SalesChannel.Delivery;
}

/** A new order with all that the till knows of who is calling; answers its id. */
export function createOrderForCaller(db: LocalDb, { locationId, phoneNumber, channel }: NewCallerOrder): string {
  return db.transaction(() => {
    const { customerId, displayName } = recognizeCaller(db, locationId, phoneNumber);
    const orderId = createOrderFor(db, { locationId, tableId: null, people: 0, channel });
    doSetOrderPickup(db, {
      orderId,
      locationId,
      ...(customerId !== null && { customerId }),
      customerName: displayName,
      customerPhone: phoneNumber || null,
      scheduledAt: null,
    });
    if (channel === SalesChannel.Delivery && customerId !== null) deliverHome(db, { orderId, locationId, customerId });
    return orderId;
  });
}

/** With several addresses only the caller knows which one they mean. */
function deliverHome(db: LocalDb, on: { orderId: string; locationId: string; customerId: string }): void {
  const { orderId, locationId, customerId } = on;
  const [address, another] = readAllAddresses(db, locationId).filter((one) => one.customerId === customerId);
  if (!address || another) return;
  const { id: addressId, street, houseNumber, postalCode, city, province } = address;
  const zones = readDeliveryZones(db, locationId).filter(({ archivedAt }) => archivedAt === null);
  const suggested = suggestZone(postalCode ?? '', zones);
  doSetOrderDelivery(db, {
    orderId,
    locationId,
    addressId,
    street,
    houseNumber,
    postalCode,
    city,
    province,
    notes: null,
    deliveryZoneId: 'zoneId' in suggested ? suggested.zoneId : null,
  });
}
