import { suggestZone } from '../../domain/customers/delivery';
import { instantToWallClock } from '../../domain/time/wall-clock';
import type { CatalogDeliveryZone } from '../../store/catalogue/records';
import type { WorkOrder } from '../../store/orders/work-order';
import { pickupDayKey, type PickupDay } from './time/pickup-time';

export interface AddressText {
  street: string;
  houseNumber: string;
  postalCode: string;
  city: string;
  province: string;
}

/** When the order is wanted. */
export interface Schedule {
  scheduleMode: 'asap' | 'scheduled';
  scheduleDay: PickupDay;
  /** As the clocks of the house show it: "2026-03-07T20:30". */
  scheduleSlot: string | null;
}

/** Who gets the order, where and when, as it stands in the window. */
export interface FulfillmentDraft extends AddressText, Schedule {
  customerId: string | null;
  /** For somebody whom nobody has a record of. */
  customerName: string;
  customerPhone: string;
  /** The number that came with the order and not with a customer: whoever is picked and has none is called there. */
  givenPhone: string;
  /** Of the customer's addresses. */
  addressId: string | null;
  /** For the courier. */
  notes: string;
  deliveryZoneId: string | null;
  /** A postal code that is typed doesn't change the zone any more. */
  zoneManuallyChosen: boolean;
}

export const NO_ADDRESS: AddressText = { street: '', houseNumber: '', postalCode: '', city: '', province: '' };

export function draftOf(order: WorkOrder, givenPhone: string | null, timeZone: string, now: Date): FulfillmentDraft {
  const scheduleSlot = order.scheduledAt && instantToWallClock(order.scheduledAt, timeZone);
  const isTomorrow = scheduleSlot?.startsWith(pickupDayKey(now, timeZone, 'tomorrow'));
  return {
    customerId: order.customerId,
    customerName: order.customerName ?? '',
    customerPhone: order.customerPhone ?? '',
    givenPhone: givenPhone ?? '',
    addressId: order.addressId,
    street: order.deliveryStreet ?? '',
    houseNumber: order.deliveryHouseNumber ?? '',
    postalCode: order.deliveryPostalCode ?? '',
    city: order.deliveryCity ?? '',
    province: order.deliveryProvince ?? '',
    notes: order.deliveryNotes ?? '',
    deliveryZoneId: order.deliveryZoneId,
    zoneManuallyChosen: order.deliveryZoneId !== null,
    scheduleMode: scheduleSlot ? 'scheduled' : 'asap',
    scheduleDay: isTomorrow ? 'tomorrow' : 'today',
    scheduleSlot: scheduleSlot || null,
  };
}

type Fields = readonly (keyof FulfillmentDraft)[];

const NAME: Fields = ['customerName'];
const PHONE: Fields = ['customerPhone', 'givenPhone'];
const DESTINATION: Fields = [
  ...(['customerId', 'addressId', 'street', 'houseNumber', 'postalCode', 'city', 'province'] as const),
  ...(['deliveryZoneId', 'zoneManuallyChosen'] as const),
];
const REST: readonly Fields[] = [['scheduleMode', 'scheduleDay', 'scheduleSlot'], ['notes']];

/** What nobody has touched since the window opened says what the order says now. */
export function withNews(draft: FulfillmentDraft, opened: FulfillmentDraft, now: FulfillmentDraft): FulfillmentDraft {
  // A customer belongs together with their door, or one's dinner would leave for another's.
  const isPicked = [draft, now].some(({ customerId }) => customerId !== opened.customerId);
  const together = isPicked ? [[...NAME, ...PHONE, ...DESTINATION]] : [NAME, PHONE, DESTINATION];
  const untouched = [...together, ...REST].filter((fields) => fields.every((field) => draft[field] === opened[field]));
  return { ...draft, ...Object.fromEntries(untouched.flat().map((field) => [field, now[field]])) };
}

/** What decides about the zone of a draft. */
export interface ZoneRules {
  zones: readonly Pick<CatalogDeliveryZone, 'id' | 'postalCodes'>[];
  /** The guest has paid for the delivery. */
  isZoneLocked: boolean;
}

function zoneOf(postalCode: string, { zones, isZoneLocked }: ZoneRules): Partial<FulfillmentDraft> {
  if (isZoneLocked) return {};
  const suggested = suggestZone(postalCode, zones);
  return { deliveryZoneId: 'zoneId' in suggested ? suggested.zoneId : null };
}

/** Somebody types where the order goes, which is then no address of record. */
export const typeAddress = (
  draft: FulfillmentDraft,
  typed: Partial<AddressText>,
  rules: ZoneRules,
): FulfillmentDraft => ({
  ...draft,
  ...typed,
  ...(typed.postalCode !== undefined && !draft.zoneManuallyChosen && zoneOf(typed.postalCode, rules)),
  addressId: null,
});

/** The order goes to one of the customer's addresses. */
export const goTo = (
  draft: FulfillmentDraft,
  addressId: string,
  address: AddressText,
  rules: ZoneRules,
): FulfillmentDraft => ({
  ...draft,
  ...address,
  ...zoneOf(address.postalCode, rules),
  addressId,
  zoneManuallyChosen: false,
});

export const chooseZoneManually = (draft: FulfillmentDraft, deliveryZoneId: string): FulfillmentDraft => ({
  ...draft,
  deliveryZoneId,
  zoneManuallyChosen: true,
});

/** What is kept, as it stands in the fields. */
export const addressTextOf = (address: Readonly<Record<keyof AddressText, string | null>>): AddressText => ({
  street: address.street ?? '',
  houseNumber: address.houseNumber ?? '',
  postalCode: address.postalCode ?? '',
  city: address.city ?? '',
  province: address.province ?? '',
});
