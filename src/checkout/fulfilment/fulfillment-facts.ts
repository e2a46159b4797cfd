import { SalesChannel } from '../../api/schema-enums';
import { belowMinimum } from '../../domain/customers/delivery';
import { readDeliveryZones } from '../../store/catalogue/readers/places';
import type { CatalogDeliveryZone } from '../../store/catalogue/records';
import { readAllAddresses } from '../../store/customers/addresses';
import { readContactsOfCustomer } from '../../store/customers/contacts';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import type { AddressRecord, ContactRecord, CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import type { WorkOrder } from '../../store/orders/work-order';
import { settledCentsOf } from '../../store/payments/collected-money';
import { houseNow } from '../../store/server-clock';
import { readLocationOpeningHours, readLocationTimeZone } from '../../store/settings/session-identity';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import type { FulfillmentDraft, ZoneRules } from './fulfillment-draft';
import { numbersOf, recipientPhone } from './recipient-phone';
import type { HouseClock } from './time/schedule';

export interface KnownCustomer {
  record: CustomerRecord;
  label: string;
  /** The first of their contacts that has a number. */
  contact: ContactRecord | null;
  numbers: readonly string[];
}

export type ShownAddress = Pick<
  AddressRecord,
  'city' | 'houseNumber' | 'id' | 'label' | 'postalCode' | 'province' | 'street'
>;

/** What the till knows about whatever stands in the window, at this instant. */
export interface FulfillmentFacts extends ZoneRules {
  isDelivery: boolean;
  clock: HouseClock;
  zones: readonly CatalogDeliveryZone[];
  zone: CatalogDeliveryZone | null;
  /** What the order lacks to be brought there. */
  missingCents: number | null;
  /** Null for somebody whom this till has no record of. */
  customer: KnownCustomer | null;
  /** Where they are called. */
  phone: string | null;
  addresses: readonly ShownAddress[];
  address: ShownAddress | null;
}

export function readKnownCustomer(db: LocalDb, locationId: string, askedId: string | null): KnownCustomer | null {
  const record = askedId && readCustomer(db, locationId, currentCustomerId(askedId));
  if (!record) return null;
  const contact = readContactsOfCustomer(db, locationId, record.id).find(({ phone }) => phone) ?? null;
  return { record, label: customerLabel(record, ''), contact, numbers: numbersOf(db, locationId, record.id) };
}

export const houseClock = (db: LocalDb, locationId: string): HouseClock => ({
  now: houseNow(),
  timeZone: readLocationTimeZone(db, locationId),
  hours: readLocationOpeningHours(db, locationId),
});

export function fulfillmentFacts(
  db: LocalDb,
  order: WorkOrder,
  totalCents: number,
  draft: FulfillmentDraft,
): FulfillmentFacts {
  const { locationId } = order;
  const isDelivery = order.channel === SalesChannel.Delivery;
  const zones = isDelivery ? readDeliveryZones(db, locationId).filter(({ archivedAt }) => archivedAt === null) : [];
  const zone = zones.find(({ id }) => id === draft.deliveryZoneId) ?? null;
  const customer = readKnownCustomer(db, locationId, draft.customerId);
  const addresses = isDelivery && customer ? addressesOf(db, order, customer.record.id) : [];
  return {
    isDelivery,
    clock: houseClock(db, locationId),
    zones,
    zone,
    isZoneLocked: isDelivery && settledCentsOf(db, order.id) > 0,
    missingCents: belowMinimum(totalCents, zone)?.missingCents ?? null,
    customer,
    phone: customer && recipientPhone(customer.numbers, draft.customerPhone, draft.givenPhone || null),
    addresses,
    address: addresses.find(({ id }) => id === draft.addressId) ?? null,
  };
}

/** The order may go to an address that another till has just written down. */
function addressesOf(db: LocalDb, order: WorkOrder, customerId: string): ShownAddress[] {
  const known = readAllAddresses(db, order.locationId).filter((address) => address.customerId === customerId);
  const { addressId: id } = order;
  const isUnheardOf = id !== null && order.customerId !== null && currentCustomerId(order.customerId) === customerId;
  if (!isUnheardOf || known.some((address) => address.id === id)) return known;
  const ofOrder = {
    id,
    street: order.deliveryStreet,
    houseNumber: order.deliveryHouseNumber,
    postalCode: order.deliveryPostalCode,
    city: order.deliveryCity,
    province: order.deliveryProvince,
    label: null,
  };
  return [ofOrder, ...known];
}
