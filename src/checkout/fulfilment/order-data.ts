import { joined } from '../../domain/joined';
import type { WorkOrder } from '../../store/orders/work-order';
import type { AddressText, FulfillmentDraft } from './fulfillment-draft';

interface Recipient {
  customerName: string | null;
  customerPhone: string | null;
}

/** Whose name and number the order carries: a customer's own, or what was typed. */
export const pickupDataOf = (customer: { name: string; phone: string | null } | null, free: Recipient): Recipient =>
  customer ? { customerName: customer.name, customerPhone: customer.phone } : free;

type Door = Record<keyof AddressText, string | null>;
export type Destination = Door & { addressId: string | null };

/** Where the order goes. A customer whom the till knows gets it at one of their addresses. */
export function deliveryDataOf(
  hasCustomer: boolean,
  address: (Door & { id: string }) | null,
  free: Destination,
): { ok: true; data: Destination } | { ok: false } {
  if (!hasCustomer) return { ok: true, data: free };
  if (!address) return { ok: false };
  const { id: addressId, street, houseNumber, postalCode, city, province } = address;
  return { ok: true, data: { addressId, street, houseNumber, postalCode, city, province } };
}

/** Where an order goes already; nowhere without one. */
export const destinationOf = (order: WorkOrder | null): Destination => ({
  addressId: order?.addressId ?? null,
  street: order?.deliveryStreet ?? null,
  houseNumber: order?.deliveryHouseNumber ?? null,
  postalCode: order?.deliveryPostalCode ?? null,
  city: order?.deliveryCity ?? null,
  province: order?.deliveryProvince ?? null,
});

export const trimmedOrNull = (text: string): string | null => text.trim() || null;

export function newLiteCustomerNameOf(typed: { firstName: string; lastName: string }) {
  const [firstName, lastName] = [typed.firstName.trim(), typed.lastName.trim()];
  if (!firstName || !lastName) return { ok: false } as const;
  return { ok: true, data: { firstName, lastName, displayName: `${firstName} ${lastName}` } } as const;
}

const PHONE = /^[\d\s+()-]{3,}$/;

/** What somebody was searched for in vain begins the new customer: a number, or else a name. */
export function seedOf(searched: string) {
  const text = searched.trim();
  if (PHONE.test(text)) return { firstName: '', lastName: '', phone: text };
  const [firstName = '', ...others] = text.split(/\s+/);
  return { firstName, lastName: others.join(' '), phone: '' };
}

/** Whoever was searched for and not picked is still whom the order is for, unless it says so itself. */
export function namedAsSearched(draft: FulfillmentDraft, searched: string): FulfillmentDraft {
  if (draft.customerId !== null) return draft;
  const { firstName, lastName, phone } = seedOf(searched);
  return {
    ...draft,
    customerName: draft.customerName || joined(' ', firstName, lastName),
    customerPhone: draft.customerPhone || phone,
  };
}
