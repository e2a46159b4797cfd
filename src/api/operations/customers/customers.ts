import type { CustomerKind } from '../../schema-enums';
import type { Selection } from '../../fields-of';
import { operation } from '../../operation';
import { commandsAnswering } from '../tills/command';

export interface ServerCustomer {
  id: string;
  kind: CustomerKind;
  companyName: string | null;
  firstName: string | null;
  lastName: string | null;
  fiscalCode: string | null;
  vatNumber: string | null;
  legalStreet: string | null;
  legalHouseNumber: string | null;
  legalPostalCode: string | null;
  legalCity: string | null;
  legalProvince: string | null;
  pecEmail: string | null;
  sdiRecipientCode: string | null;
  nickname: string | null;
  note: string | null;
  archivedAt: string | null;
}

const CUSTOMER_FIELDS: Selection<ServerCustomer> = {
  id: true,
  kind: true,
  companyName: true,
  firstName: true,
  lastName: true,
  fiscalCode: true,
  vatNumber: true,
  legalStreet: true,
  legalHouseNumber: true,
  legalPostalCode: true,
  legalCity: true,
  legalProvince: true,
  pecEmail: true,
  sdiRecipientCode: true,
  nickname: true,
  note: true,
  archivedAt: true,
};

export const PosCustomersDocument = operation<
  { customers: ServerCustomer[] },
  { locationId: string; search?: string; includeArchived?: boolean }
>('query PosCustomers($locationId: ID!, $search: String, $includeArchived: Boolean)', {
  customers: { $: 'locationId: $locationId, search: $search, includeArchived: $includeArchived', ...CUSTOMER_FIELDS },
});

export interface CustomerFromAccountQrAnswer {
  customerFromAccountQr: {
    outcome: 'created' | 'found' | 'linked' | 'merged';
    customer: ServerCustomer;
  };
}

/** A mutation, though it reads: the server may create, link or merge customers to answer. */
export const PosCustomerFromAccountQrDocument = operation<
  CustomerFromAccountQrAnswer,
  { locationId: string; token: string; customerId?: string }
>('mutation PosCustomerFromAccountQr($locationId: ID!, $token: String!, $customerId: ID)', {
  customerFromAccountQr: {
    $: 'locationId: $locationId, token: $token, customerId: $customerId',
    outcome: true,
    customer: CUSTOMER_FIELDS,
  },
});

export interface ServerContact {
  id: string;
  customerId: string;
  denomination: string | null;
  firstName: string | null;
  lastName: string | null;
  email: string | null;
  phone: string | null;
  addressId: string | null;
  displayName: string | null;
  receivesInvoices: boolean;
}

const CONTACT_FIELDS: Selection<ServerContact> = {
  id: true,
  customerId: true,
  denomination: true,
  firstName: true,
  lastName: true,
  email: true,
  phone: true,
  addressId: true,
  displayName: true,
  receivesInvoices: true,
};

export const LocationContactsDocument = operation<{ locationContacts: ServerContact[] }, { locationId: string }>(
  'query LocationContacts($locationId: ID!)',
  { locationContacts: { $: 'locationId: $locationId', ...CONTACT_FIELDS } },
);

export interface ServerAddress {
  id: string;
  customerId: string;
  street: string;
  houseNumber: string | null;
  postalCode: string;
  city: string;
  province: string | null;
  label: string | null;
}

const ADDRESS_FIELDS: Selection<ServerAddress> = {
  id: true,
  customerId: true,
  street: true,
  houseNumber: true,
  postalCode: true,
  city: true,
  province: true,
  label: true,
};

export const LocationAddressesDocument = operation<{ locationAddresses: ServerAddress[] }, { locationId: string }>(
  'query LocationAddresses($locationId: ID!)',
  { locationAddresses: { $: 'locationId: $locationId', ...ADDRESS_FIELDS } },
);

export interface ServerDeliveryZone {
  id: string;
  name: string;
  postalCodes: string[];
  deliveryFeeCents: number;
  minOrderCents: number;
  extraMinutes: number;
  /** Whole percent. */
  vatRate: number;
  sortOrder: number;
  archivedAt: string | null;
}

const ZONE_FIELDS: Selection<ServerDeliveryZone> = {
  id: true,
  name: true,
  postalCodes: true,
  deliveryFeeCents: true,
  minOrderCents: true,
  extraMinutes: true,
  vatRate: true,
  sortOrder: true,
  archivedAt: true,
};

export const DeliveryZonesDocument = operation<{ deliveryZones: ServerDeliveryZone[] }, { locationId: string }>(
  'query DeliveryZones($locationId: ID!)',
  { deliveryZones: { $: 'locationId: $locationId', ...ZONE_FIELDS } },
);

export interface ServerCompany {
  vatNumber: string;
  businessName: string | null;
  fiscalCode: string | null;
  sdiRecipientCode: string | null;
  legalStreet: string | null;
  legalHouseNumber: string | null;
  legalPostalCode: string | null;
  legalCity: string | null;
  legalProvince: string | null;
  legalCountry: string | null;
}

const COMPANY_FIELDS: Selection<ServerCompany> = {
  vatNumber: true,
  businessName: true,
  fiscalCode: true,
  sdiRecipientCode: true,
  legalStreet: true,
  legalHouseNumber: true,
  legalPostalCode: true,
  legalCity: true,
  legalProvince: true,
  legalCountry: true,
};

export const LookupCompanyByVatNumberDocument = operation<
  { lookupCompanyByVatNumber: ServerCompany | null },
  { locationId: string; vatNumber: string }
>('query LookupCompanyByVatNumber($locationId: ID!, $vatNumber: String!)', {
  lookupCompanyByVatNumber: { $: 'locationId: $locationId, vatNumber: $vatNumber', ...COMPANY_FIELDS },
});

const customerCommand = commandsAnswering<{ id: string; kind: CustomerKind }>('id kind');
const registryCommand = commandsAnswering<{ id: string }>('id');

export const CreateCustomerDocument = customerCommand('createCustomer');
export const UpdateCustomerDocument = customerCommand('updateCustomer');
export const CreateLiteCustomerDocument = customerCommand('createLiteCustomer');
export const PromoteCustomerDocument = customerCommand('promoteCustomer');
export const CreateContactDocument = registryCommand('createContact');
export const UpdateContactDocument = registryCommand('updateContact');
export const CreateAddressDocument = registryCommand('createAddress');
export const UpdateAddressDocument = registryCommand('updateAddress');
export const SetCustomerArchivedDocument = registryCommand('setCustomerArchived');
