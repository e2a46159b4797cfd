import { SalesChannel } from '../../api/schema-enums';
import { suggestZone } from '../../domain/customers/delivery';
import { createOrderFor } from '../../orders/create-order-for';
import { recognizeCaller } from '../../store/calls/callers';
import { readDeliveryZones } from '../../store/catalogue/readers/places';
import { readAllAddresses } from '../../store/customers/addresses';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS, type WorkOrder } from '../../store/orders/work-order';
import { houseInstant } from '../../store/server-clock';
import { doSetOrderDelivery } from '../../sync/gestures/fulfilment/delivery';
import { doSetOrderPickup } from '../../sync/gestures/fulfilment/order-customer';
import type { CallerToServe } from '../../ui/routes/route-params';

interface NewCallerOrder extends CallerToServe {
  locationId: string;
}

/** A new order with all that the till knows of who is calling; answers its id. */
export function createOrderForCaller(db: LocalDb, request: NewCallerOrder): string {
  const { locationId, channel } = request;
  return db.transaction(() => {
    const { pickup, delivery } = knownOf(db, request);
    const orderId = createOrderFor(db, { locationId, tableId: null, people: 0, channel });
    doSetOrderPickup(db, { orderId, locationId, ...pickup });
    if (delivery) doSetOrderDelivery(db, { orderId, locationId, ...delivery });
    return orderId;
  });
}

/** The same order before there is anything to keep: it stands nowhere yet. */
export function orderToBegin(db: LocalDb, request: NewCallerOrder): WorkOrder {
  const { locationId, channel } = request;
  const { pickup, delivery } = knownOf(db, request);
  const now = houseInstant();
  return {
    id: '',
    locationId,
    tableId: null,
    channel,
    people: 0,
    status: OPEN_ORDER_STATUS,
    displayNumber: null,
    note: null,
    paidCents: null,
    serverUpdatedAt: null,
    localUpdatedAt: now,
    createdAt: now,
    customerId: null,
    ...pickup,
    addressId: delivery?.addressId ?? null,
    expectedAt: null,
    deliveryStreet: delivery?.street ?? null,
    deliveryHouseNumber: delivery?.houseNumber ?? null,
    deliveryPostalCode: delivery?.postalCode ?? null,
    deliveryCity: delivery?.city ?? null,
    deliveryProvince: delivery?.province ?? null,
    deliveryNotes: null,
    deliveryZoneId: delivery?.deliveryZoneId ?? null,
    origin: null,
    kitchenReleaseAt: null,
  };
}

function knownOf(db: LocalDb, { locationId, phoneNumber, channel }: NewCallerOrder) {
  const { customerId, displayName } = recognizeCaller(db, locationId, phoneNumber);
  const pickup = {
    ...(customerId !== null && { customerId }),
    customerName: displayName,
    customerPhone: phoneNumber || null,
    scheduledAt: null,
  };
  const isBrought = channel === SalesChannel.Delivery && customerId !== null;
  return { pickup, delivery: isBrought ? homeOf(db, locationId, customerId) : null };
}

/** With several addresses only the caller knows which one they mean. */
function homeOf(db: LocalDb, locationId: string, customerId: string) {
  const [address, another] = readAllAddresses(db, locationId).filter((one) => one.customerId === customerId);
  if (!address || another) return null;
  const { id: addressId, street, houseNumber, postalCode, city, province } = address;
  const zones = readDeliveryZones(db, locationId).filter(({ archivedAt }) => archivedAt === null);
  const suggested = suggestZone(postalCode ?? '', zones);
  const deliveryZoneId = 'zoneId' in suggested ? suggested.zoneId : null;
  return { addressId, street, houseNumber, postalCode, city, province, notes: null, deliveryZoneId };
}
