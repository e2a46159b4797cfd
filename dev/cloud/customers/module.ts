/*
 * Wires the customer functions into the queries and mutations of a cloud module, each with the
 * permission it needs. Small adapters unwrap the input argument, run a change that returns a plain
 * record, and turn that record into its view. Searches, the company lookup and the nearest
 * addresses are worked out here, while changes to records are mostly left to the imported
 * functions. Customers, contacts and addresses are read by business, which is derived from the
 * location that the caller names.
 */
import { businessOf, type AtLocation } from '../at-location';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { createAddress, createContact, updateAddress, updateContact } from './contacts';
import { createCustomer, customerAt, promoteCustomer, updateCustomer } from './customer';
import { customerFromAccountQr } from './guest-account';
import { createLiteCustomerWhole } from './lite-customer';
import { createMyAddress, createMyLiteCustomer, myCustomers, promoteMyCustomer } from './my-customers';
import type { AddressRecord, ContactRecord, CustomerRecord } from './records';
import { isVatNumber } from './vat-number';
import { addressView, contactView, customerView } from './view';

const SEARCHED = ['companyName', 'firstName', 'lastName', 'nickname', 'vatNumber', 'fiscalCode'] as const;

/**
 * The search must already be in lower case, since only the customer's side is lowered here. Fields
 * that are null never match.
 */
const matches = (customer: CustomerRecord, search: string) =>
  SEARCHED.some((field) => customer[field]?.toLowerCase().includes(search));

interface CustomerSearch extends AtLocation {
  search?: string | null;
  includeArchived: boolean;
}

function findCustomers({ locationId, search, includeArchived }: CustomerSearch, context: CloudContext) {
  // A missing or blank search leaves nothing to look for, and the filter below then lets every
  // customer through.
  const wanted = search?.trim().toLowerCase() ?? '';
  return context.state.customers
    .where('businessId', businessOf(context, { locationId }))
    .filter((customer) => (includeArchived || customer.archivedAt === null) && (!wanted || matches(customer, wanted)))
    .map((customer) => customerView(customer, context));
}

/**
 * Accepts a number as people write it: spaces, dots, slashes and hyphens are dropped and letters
 * raised. So "012 345 678 97" becomes "01234567897" and then "IT01234567897", which passes the
 * check digit and is the key looked up in the register. A malformed number and an unknown company
 * are refused for different reasons.
 */
function lookupCompany({ vatNumber }: AtLocation & { vatNumber: string }, { state }: CloudContext) {
  const digits = vatNumber.replace(/[\s./-]/g, '').toUpperCase();
  // A number that starts with a digit has no country, and is taken as Italian. One that starts
  // with letters keeps its own prefix.
  const id = /^\d/.test(digits) ? `IT${digits}` : digits;
  if (!isVatNumber(id)) throw refusal('COMPANY_LOOKUP_FAILED', 'vat_number_invalid');
  const company = state.companies.get(id);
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
  // The result is in degrees, good for ranking but not for showing as a distance. At latitude 60
  // the cosine is 0.5, so 0.02 degrees of longitude weigh as much as 0.01 of latitude.
  const distance = ({ position }: AddressRecord) =>
    Math.hypot(position!.latitude - latitude, (position!.longitude - longitude) * shrink);
  // Addresses without a position go first, because the distance relies on there being one. The
  // limit is applied after sorting, or it would cut off nearer addresses.
  return addresses
    .where('businessId', businessOf(context, { locationId }))
    .filter(({ position }) => position !== null)
    .toSorted((a, b) => distance(a) - distance(b))
    .slice(0, limit)
    .map((address) => ({ ...address, customer: customerView(customers.get(address.customerId)!, context) }));
}

function setArchived(
  { id, locationId, archived }: AtLocation & { id: string; archived: boolean },
  context: CloudContext,
): CustomerRecord {
  // The current record is fetched first because the put below writes a whole record. Archiving a
  // customer again replaces the earlier instant, and restoring sets it back to null.
  const customer = customerAt(context, locationId, id);
  return context.state.customers.put({ ...customer, archivedAt: archived ? context.nextInstant() : null });
}

/**
 * Resolvers receive their arguments as { input }, while the functions that make changes take the
 * input itself. This bridges the two, and the three helpers below add the view that fits the
 * record returned.
 */
const inputOf =
  <Input, Answer>(change: (input: Input, context: CloudContext) => Answer) =>
  ({ input }: { input: Input }, context: CloudContext) =>
    change(input, context);

const contactOf = <Input>(change: (input: Input, context: CloudContext) => ContactRecord) =>
  inputOf((input: Input, context) => contactView(change(input, context), context));

const customerOf = <Input>(change: (input: Input, context: CloudContext) => CustomerRecord) =>
  inputOf((input: Input, context) => customerView(change(input, context), context));

const addressOf = <Input>(change: (input: Input, context: CloudContext) => AddressRecord) =>
  inputOf((input: Input, context) => addressView(change(input, context)));

export const customersModule: CloudModule = {
  Query: {
    customers: { needs: 'customer.read', resolve: findCustomers },
    locationContacts: {
      needs: 'customer.read',
      // The location only serves to find the business, so contacts taken at its other locations
      // are listed too. The view needs the context as its second argument, where map would pass an
      // index, hence the arrow function.
      resolve: ({ locationId }: AtLocation, context) =>
        context.state.contacts
          .where('businessId', businessOf(context, { locationId }))
          .map((contact) => contactView(contact, context)),
    },
    locationAddresses: {
      needs: 'customer.read',
      resolve: ({ locationId }: AtLocation, context) =>
        context.state.addresses.where('businessId', businessOf(context, { locationId })).map(addressView),
    },
    addresses: {
      needs: 'customer.read',
      // The customer is looked up through the location first, and the id of the record found
      // drives the query, rather than the id as it was sent.
      resolve: ({ locationId, customerId }: AtLocation & { customerId: string }, context) =>
        context.state.addresses.where('customerId', customerAt(context, locationId, customerId).id).map(addressView),
    },
    myCustomers: { needs: 'workSelf.customerRead', resolve: myCustomers },
    nearestCustomerAddresses: { needs: ['fleet.write', 'workSelf.lines'], resolve: nearestAddresses },
    deliveryZones: {
      needs: null,
      // Zones belong to one location, unlike customers and addresses, and come in their set order.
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
      // The arguments come without an input wrapper and the answer carries an outcome beside the
      // customer, so customerOf does not fit here. Only the customer is turned into a view.
      resolve: (args: Parameters<typeof customerFromAccountQr>[0], context) => {
        const { outcome, customer } = customerFromAccountQr(args, context);
        return { outcome, customer: customerView(customer, context) };
      },
    },
    // Whoever takes an order may write down whom it is for and where it goes.
    createLiteCustomer: { needs: ['order.write', 'customer.write'], resolve: customerOf(createLiteCustomerWhole) },
    createContact: { needs: 'order.write', resolve: contactOf(createContact) },
    updateContact: { needs: 'order.write', resolve: contactOf(updateContact) },
    createAddress: { needs: ['order.write', 'customer.write'], resolve: addressOf(createAddress) },
    updateAddress: { needs: 'order.write', resolve: addressOf(updateAddress) },
    createMyLiteCustomer: { needs: 'workSelf.customerWrite', resolve: createMyLiteCustomer },
    createMyAddress: { needs: 'workSelf.customerWrite', resolve: createMyAddress },
    promoteMyCustomer: { needs: 'workSelf.customerPromote', resolve: promoteMyCustomer },
  },
};
