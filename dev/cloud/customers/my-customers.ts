/*
 * Gives technicians a narrower view of the customers, limited to those they are assigned to work
 * for or registered themselves. One function works out that set; the list reads from it, and
 * adding an address or promoting a customer first demands that the customer is in it. New
 * customers are stamped with the user's id, which is what brings them into the set before any work
 * exists for them.
 */
import { businessOf, type AtLocation } from '../at-location';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { createAddress, type NewAddress } from './contacts';
import { promoteCustomer, type NewCustomer } from './customer';
import { createLiteCustomerWhole, type LiteCustomer } from './lite-customer';
import type { CustomerRecord } from './records';
import { addressView, customerView } from './view';

/** A technician knows whom they work for, and whom they wrote down themselves. */
function customersOfMine(context: CloudContext, locationId: string): CustomerRecord[] {
  const { state, user } = context;
  const staffId = state.staffMembers.where('userId', user.id).find((member) => member.locationId === locationId)?.id;
  // A user who is no staff member at this location has no staff id, so this stays empty. They
  // still see the customers they registered.
  const served = new Set(
    state.works
      .where('locationId', locationId)
      .filter(({ assignedStaffIds }) => staffId !== undefined && assignedStaffIds.includes(staffId))
      .map(({ customerId }) => customerId),
  );
  // Archived customers are dropped here, so they are also refused by demandMyCustomer, even to the
  // technician who registered them.
  return state.customers
    .where('businessId', businessOf(context, { locationId }))
    .filter((customer) => customer.archivedAt === null)
    .filter((customer) => served.has(customer.id) || customer.registeredBy === user.id);
}

/**
 * Throws unless the customer belongs to the user's set. Call it before writing, as the functions
 * below do.
 */
export function demandMyCustomer(context: CloudContext, locationId: string, customerId: string): void {
  if (customersOfMine(context, locationId).some(({ id }) => id === customerId)) return;
  throw refusal('PERMISSION_DENIED', undefined, { permission: 'workSelf.customerRead [customerId]' });
}

function myCustomerView(customer: CustomerRecord, context: CloudContext) {
  return {
    ...customerView(customer, context),
    lite: customer.kind === 'lite',
    // A function, so the addresses are queried only when asked for.
    addresses: () => context.state.addresses.where('customerId', customer.id).map(addressView),
  };
}

/**
 * Filters after building the views because it searches the display name, not the separate fields
 * that the general customer search goes through.
 */
export function myCustomers({ locationId, search }: AtLocation & { search?: string | null }, context: CloudContext) {
  const wanted = search?.trim().toLowerCase() ?? '';
  return customersOfMine(context, locationId)
    .map((customer) => myCustomerView(customer, context))
    .filter(({ displayName }) => displayName.toLowerCase().includes(wanted));
}

export function createMyLiteCustomer(
  { locationId, input }: AtLocation & { input: Omit<LiteCustomer, 'locationId'> },
  context: CloudContext,
) {
  // The location is spread last, so the one in the arguments holds. The record is then written a
  // second time, since registeredBy is not part of what the shared creation takes.
  const created = createLiteCustomerWhole({ ...input, locationId }, context);
  return myCustomerView(context.state.customers.put({ ...created, registeredBy: context.user.id }), context);
}

export function createMyAddress(
  { locationId, input }: AtLocation & { input: Omit<NewAddress, 'locationId'> },
  context: CloudContext,
) {
  demandMyCustomer(context, locationId, input.customerId);
  return addressView(createAddress({ ...input, locationId }, context));
}

export function promoteMyCustomer(
  { locationId, input }: AtLocation & { input: Omit<NewCustomer, 'id' | 'locationId'> & { id: string } },
  context: CloudContext,
) {
  demandMyCustomer(context, locationId, input.id);
  return myCustomerView(promoteCustomer({ ...input, locationId }, context), context);
}
