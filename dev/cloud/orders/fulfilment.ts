import { businessOf } from '../at-location';
import type { CloudContext } from '../context';
import type { DeliveryZoneRecord } from '../customers/records';
import { openOrderAt } from '../floor/open-order';
import { liveTableAt } from '../floor/table';
import { isLive } from './bill';
import { addLine } from './lines/line';
import { linesOf } from './lines/order-lines';
import { toBasisPoints } from './lines/sold-product';
import { refuseOrder, requireNothingCollected, type OfOrder } from './order';
import type { OrderRecord } from './records';

export function moveToTable(
  context: CloudContext,
  { id, locationId }: OrderRecord,
  { tableId }: { tableId: string },
): Partial<OrderRecord> {
  const seated = openOrderAt(context.state, liveTableAt(context, locationId, tableId).id);
  if (seated && seated.id !== id) throw refuseOrder('table_occupied');
  return { tableId };
}

function requireCustomer(context: CloudContext, { locationId }: OrderRecord, customerId: string | null): void {
  if (customerId === null) return;
  const customer = context.state.customers.get(customerId);
  if (customer?.businessId !== businessOf(context, { locationId })) throw refuseOrder('order_customer_not_found');
}

export interface SetOrderCustomer extends OfOrder {
  customerId?: string | null;
}

export function setCustomer(
  context: CloudContext,
  order: OrderRecord,
  { customerId = null }: SetOrderCustomer,
): Partial<OrderRecord> {
  requireCustomer(context, order, customerId);
  return { customerId };
}

interface SetOrderPickup extends SetOrderCustomer {
  customerName?: string | null;
  customerPhone?: string | null;
  scheduledAt?: string | null;
}

export function setPickup(context: CloudContext, order: OrderRecord, input: SetOrderPickup): Partial<OrderRecord> {
  const { customerId = order.customerId, customerName = null, customerPhone = null, scheduledAt = null } = input;
  requireCustomer(context, order, customerId);
  return { customerId, customerName, customerPhone, scheduledAt };
}

interface SetOrderDelivery {
  addressId?: string | null;
  street?: string | null;
  houseNumber?: string | null;
  postalCode?: string | null;
  city?: string | null;
  province?: string | null;
  notes?: string | null;
  deliveryZoneId?: string | null;
}

export function setDelivery(context: CloudContext, order: OrderRecord, input: SetOrderDelivery): Partial<OrderRecord> {
  const { addressId = order.addressId, deliveryZoneId = null } = input;
  if (order.channel !== 'delivery') throw refuseOrder('delivery_not_applicable');
  const address = context.state.addresses.get(addressId);
  if (addressId && address?.businessId !== businessOf(context, order)) {
    throw refuseOrder('order_address_not_found');
  }
  chargeDelivery(context, order, deliveryZoneId);
  return {
    addressId,
    deliveryZoneId,
    deliveryStreet: input.street ?? null,
    deliveryHouseNumber: input.houseNumber ?? null,
    deliveryPostalCode: input.postalCode ?? null,
    deliveryCity: input.city ?? null,
    deliveryProvince: input.province ?? null,
    deliveryNotes: input.notes ?? null,
  };
}

function zoneAt({ state }: CloudContext, { locationId }: OrderRecord, id: string): DeliveryZoneRecord {
  const zone = state.deliveryZones.get(id);
  if (zone?.locationId !== locationId) throw refuseOrder('delivery_zone_not_found');
  if (zone.archivedAt) throw refuseOrder('delivery_zone_archived');
  return zone;
}

/** The fee is a line of the order that follows its zone. */
function chargeDelivery(context: CloudContext, order: OrderRecord, zoneId: string | null): void {
  if (zoneId === order.deliveryZoneId) return;
  const { state, clock } = context;
  const charged = linesOf(state, order.id).find((line) => line.type === 'delivery_fee' && isLive(line));
  if (charged) requireNothingCollected(context, order, 'delivery_fee_already_paid');
  if (!zoneId) return void (charged && state.orderLines.put({ ...charged, status: 'deleted' }));
  const { deliveryFeeCents: unitPriceCents, vatRate } = zoneAt(context, order, zoneId);
  const fee = { unitPriceCents, vatBasisPoints: toBasisPoints(vatRate) };
  if (charged) state.orderLines.put({ ...charged, ...fee });
  else addLine(context, order, { id: clock.newId(), type: 'delivery_fee', name: 'Consegna', ...fee });
}
