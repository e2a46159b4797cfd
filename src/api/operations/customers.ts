import type { CustomerKind } from '../schema-enums';
import { graphql } from '../graphql-executor';
import { commandsAnswering } from './command';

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

const CUSTOMER_FIELDS = `
  id kind companyName firstName lastName fiscalCode vatNumber legalStreet legalHouseNumber legalPostalCode
  legalCity legalProvince pecEmail sdiRecipientCode nickname note archivedAt`;

export const PosCustomersDocument = graphql<
  { customers: ServerCustomer[] },
  { locationId: string; search?: string; includeArchived?: boolean }
>(`
  query PosCustomers($locationId: ID!, $search: String, $includeArchived: Boolean) {
    customers(locationId: $locationId, search: $search, includeArchived: $includeArchived) { ${CUSTOMER_FIELDS} }
  }`);

export interface CustomerFromAccountQrAnswer {
  customerFromAccountQr: {
    outcome: 'created' | 'found' | 'linked' | 'merged';
    customer: ServerCustomer;
  };
}

/** A mutation, though it reads: the server may create, link or merge customers to answer. */
export const PosCustomerFromAccountQrDocument = graphql<
  CustomerFromAccountQrAnswer,
  { locationId: string; token: string; customerId?: string }
>(`
  mutation PosCustomerFromAccountQr($locationId: ID!, $token: String!, $customerId: ID) {
    customerFromAccountQr(locationId: $locationId, token: $token, customerId: $customerId) {
      outcome customer { ${CUSTOMER_FIELDS} }
    }
  }`);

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

export const LocationContactsDocument = graphql<{ locationContacts: ServerContact[] }, { locationId: string }>(`
  query LocationContacts($locationId: ID!) {
    locationContacts(locationId: $locationId) {
      id
      customerId
      denomination
      firstName
      lastName
      email
      phone
      addressId
      displayName
      receivesInvoices
    }
  }
`);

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

export const LocationAddressesDocument = graphql<{ locationAddresses: ServerAddress[] }, { locationId: string }>(`
  query LocationAddresses($locationId: ID!) {
    locationAddresses(locationId: $locationId) {
      id
      customerId
      street
      houseNumber
      postalCode
      city
      province
      label
    }
  }
`);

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

export const DeliveryZonesDocument = graphql<{ deliveryZones: ServerDeliveryZone[] }, { locationId: string }>(`
  query DeliveryZones($locationId: ID!) {
    deliveryZones(locationId: $locationId) {
      id
      name
      postalCodes
      deliveryFeeCents
      minOrderCents
      extraMinutes
      vatRate
      sortOrder
      archivedAt
    }
  }
`);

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

export const LookupCompanyByVatNumberDocument = graphql<
  { lookupCompanyByVatNumber: ServerCompany | null },
  { locationId: string; vatNumber: string }
>(`
  query LookupCompanyByVatNumber($locationId: ID!, $vatNumber: String!) {
    lookupCompanyByVatNumber(locationId: $locationId, vatNumber: $vatNumber) {
      vatNumber
      businessName
      fiscalCode
      sdiRecipientCode
      legalStreet
      legalHouseNumber
      legalPostalCode
      legalCity
      legalProvince
      legalCountry
    }
  }
`);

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
