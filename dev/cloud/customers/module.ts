import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { createAddress, createContact, updateAddress, updateContact } from './contacts';
import type { NewAddress, NewContact } from './contacts';
import {
  businessOf,
  createCustomer,
  createLiteCustomer,
  customerAt,
  promoteCustomer,
  updateCustomer,
} from './customer';
import type { NewCustomer } from './customer';
import { customerFromAccountQr } from './guest-account';
import type { AddressRecord, ContactRecord, CustomerRecord } from './records';

interface AtLocation {
  locationId: string;
}

interface NamedParts {
  firstName: string | null;
  lastName: string | null;
}

const fullName = ({ firstName, lastName }: NamedParts) => [firstName, lastName].filter(Boolean).join(' ');

const customerView = (customer: CustomerRecord) => ({
  ...customer,
  displayName: customer.companyName ?? fullName(customer),
});

const contactView = (contact: ContactRecord, { state }: CloudContext) => ({
  ...contact,
  displayName: () =>
    contact.denomination || fullName(contact) || customerView(state.customers.get(contact.customerId)!).displayName,
});

const SEARCHED = ['companyName', 'firstName', 'lastName', 'nickname', 'vatNumber', 'fiscalCode'] as const;

const matches = (customer: CustomerRecord, search: string) =>
  SEARCHED.some((field) => customer[field]?.toLowerCase().includes(search));

interface CustomerSearch extends AtLocation {
  search?: string | null;
  includeArchived: boolean;
}

function findCustomers({ locationId, search, includeArchived }: CustomerSearch, context: CloudContext) {
  const wanted = search?.trim().toLowerCase() ?? '';
  return context.state.customers
    .where('businessId', businessOf(context, locationId))
    .filter((customer) => (includeArchived || customer.archivedAt === null) && (!wanted || matches(customer, wanted)))
    .map(customerView);
}

function lookupCompany({ vatNumber }: AtLocation & { vatNumber: string }, { state }: CloudContext) {
  const company = state.companies.get(vatNumber);
  if (!company) throw refusal('COMPANY_LOOKUP_FAILED', 'company_not_found');
  return { ...company, vatNumber: company.id };
}

interface Near extends AtLocation {
  latitude: number;
  longitude: number;
  limit: number;
}

function nearestAddresses({ locationId, latitude, longitude, limit }: Near, context: CloudContext) {
  const { addresses, customers } = context.state;
  // Over a town's distances the earth is flat, and a degree of longitude shorter than one of latitude.
  const shrink = Math.cos((latitude * Math.PI) / 180);
  const distance = ({ position }: AddressRecord) =>
    Math.hypot(position!.latitude - latitude, (position!.longitude - longitude) * shrink);
  return addresses
    .where('businessId', businessOf(context, locationId))
    .filter(({ position }) => position !== null)
    .toSorted((a, b) => distance(a) - distance(b))
    .slice(0, limit)
    .map((address) => ({ ...address, customer: customerView(customers.get(address.customerId)!) }));
}

interface LiteCustomer extends NewCustomer {
  contact?: Omit<NewContact, 'customerId' | 'locationId'> | null;
  address?: Omit<NewAddress, 'customerId' | 'locationId'> | null;
}

/** Somebody who calls for a delivery comes whole: name, phone and door. */
function createLiteCustomerWhole({ contact, address, ...customer }: LiteCustomer, context: CloudContext) {
  const created = createLiteCustomer(customer, context);
  const of = { customerId: created.id, locationId: customer.locationId };
  if (address) createAddress({ ...address, ...of }, context);
  if (contact) createContact({ ...contact, addressId: address?.id ?? null, ...of }, context);
  return created;
}

function setArchived(
  { id, locationId, archived }: AtLocation & { id: string; archived: boolean },
  context: CloudContext,
): CustomerRecord {
  const customer = customerAt(context, locationId, id);
  return context.state.customers.put({ ...customer, archivedAt: archived ? context.nextInstant() : null });
}

const inputOf =
  <Input, Answer>(change: (input: Input, context: CloudContext) => Answer) =>
  ({ input }: { input: Input }, context: CloudContext) =>
    change(input, context);

const contactOf = <Input>(change: (input: Input, context: CloudContext) => ContactRecord) =>
  inputOf((input: Input, context) => contactView(change(input, context), context));

const customerOf = <Input>(change: (input: Input, context: CloudContext) => CustomerRecord) =>
  inputOf((input: Input, context) => customerView(change(input, context)));

export const customersModule: CloudModule = {
  Query: {
    customers: { needs: 'customer.read', resolve: findCustomers },
    locationContacts: {
      needs: 'customer.read',
      resolve: ({ locationId }: AtLocation, context) =>
        context.state.contacts
          .where('businessId', businessOf(context, locationId))
          .map((contact) => contactView(contact, context)),
    },
    locationAddresses: {
      needs: 'customer.read',
      resolve: ({ locationId }: AtLocation, context) =>
        context.state.addresses.where('businessId', businessOf(context, locationId)),
    },
    nearestCustomerAddresses: { needs: 'fleet.write', resolve: nearestAddresses },
    deliveryZones: {
      needs: null,
      resolve: ({ locationId }: AtLocation, { state }) =>
        state.deliveryZones.where('locationId', locationId).toSorted((a, b) => a.sortOrder - b.sortOrder),
    },
    lookupCompanyByVatNumber: { needs: 'customer.write', resolve: lookupCompany },
  },
  Mutation: {
    createCustomer: { needs: 'customer.write', resolve: customerOf(createCustomer) },
    updateCustomer: { needs: 'customer.write', resolve: customerOf(updateCustomer) },
    promoteCustomer: { needs: 'customer.write', resolve: customerOf(promoteCustomer) },
    setCustomerArchived: { needs: 'customer.write', resolve: customerOf(setArchived) },
    customerFromAccountQr: {
      needs: 'customer.write',
      resolve: (args: Parameters<typeof customerFromAccountQr>[0], context) => {
        const { outcome, customer } = customerFromAccountQr(args, context);
        return { outcome, customer: customerView(customer) };
      },
    },
    // Whoever takes an order may write down whom it is for and where it goes.
    createLiteCustomer: { needs: 'order.write', resolve: customerOf(createLiteCustomerWhole) },
    createContact: { needs: 'order.write', resolve: contactOf(createContact) },
    updateContact: { needs: 'order.write', resolve: contactOf(updateContact) },
    createAddress: { needs: 'order.write', resolve: inputOf(createAddress) },
    updateAddress: { needs: 'order.write', resolve: inputOf(updateAddress) },
  },
};
