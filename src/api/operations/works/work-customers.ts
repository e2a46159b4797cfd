import { type AnswerOf, flag, listOf, numberOrNull, text, textOrNull, value } from '../../fields-of';
import type { CustomerKind } from '../../schema-enums';
import { operation } from '../../operation';

// Customers as the pages of works read and write them: a technician's own, or the office's.

const NEW_ADDRESS = {
  id: text,
  label: textOrNull,
  street: text,
  houseNumber: textOrNull,
  postalCode: text,
  city: text,
  province: textOrNull,
  country: text,
};
export interface NewCustomerAddress extends AnswerOf<typeof NEW_ADDRESS> {}

const ADDRESS = { ...NEW_ADDRESS, latitude: numberOrNull, longitude: numberOrNull };
export interface WorkCustomerAddress extends AnswerOf<typeof ADDRESS> {}

const WORK_CUSTOMER_ITEM = {
  id: text,
  /** Without fiscal data yet. */
  lite: flag,
  displayName: text,
  firstName: textOrNull,
  lastName: textOrNull,
  companyName: textOrNull,
  phone: textOrNull,
  addresses: listOf(ADDRESS),
};
export interface WorkCustomerItem extends AnswerOf<typeof WORK_CUSTOMER_ITEM> {}

interface Searched {
  locationId: string;
  search: string | null;
}

export const PosMyCustomersDocument = operation<Searched>('query PosMyCustomers($locationId: ID!, $search: String)')({
  myCustomers: listOf({ $: 'locationId: $locationId, search: $search', ...WORK_CUSTOMER_ITEM }),
});

export interface AddressInput {
  street: string;
  postalCode: string;
  city: string;
  houseNumber: string | null;
  label: string | null;
  province: string | null;
  country: string | null;
}

export interface LiteCustomerInput {
  companyName?: string;
  firstName?: string;
  lastName?: string;
  address?: AddressInput;
  contact?: { email: string; phone: string };
}

export type CustomerAddressInput = AddressInput & { customerId: string };

/** An absent field stays as it is stored, null clears it. */
export interface PromoteCustomerInput {
  id: string;
  companyName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  vatNumber?: string;
  fiscalCode?: string;
  sdiRecipientCode?: string;
  pecEmail?: string;
  publicAdministration?: true;
  legalStreet: string;
  legalHouseNumber: string | null;
  legalPostalCode: string;
  legalCity: string;
}

interface Mine<Input> {
  locationId: string;
  input: Input;
}

const MY_CUSTOMER = { id: text, lite: flag, displayName: text, phone: textOrNull, addresses: listOf(ADDRESS) };
export interface MyChangedCustomer extends AnswerOf<typeof MY_CUSTOMER> {}

export const PosCreateMyLiteCustomerDocument = operation<Mine<LiteCustomerInput>>(
  'mutation PosCreateMyLiteCustomer($locationId: ID!, $input: CreateMyLiteCustomerInput!)',
)({ createMyLiteCustomer: { $: 'locationId: $locationId, input: $input', ...MY_CUSTOMER } });

export const PosCreateMyAddressDocument = operation<Mine<CustomerAddressInput>>(
  'mutation PosCreateMyAddress($locationId: ID!, $input: CreateMyAddressInput!)',
)({ createMyAddress: { $: 'locationId: $locationId, input: $input', ...NEW_ADDRESS } });

export const PosPromoteMyCustomerDocument = operation<Mine<PromoteCustomerInput>>(
  'mutation PosPromoteMyCustomer($locationId: ID!, $input: PromoteMyCustomerInput!)',
)({ promoteMyCustomer: { $: 'locationId: $locationId, input: $input', ...MY_CUSTOMER } });

const OFFICE_CUSTOMER = {
  id: text,
  kind: value<CustomerKind>(),
  companyName: textOrNull,
  firstName: textOrNull,
  lastName: textOrNull,
  phone: textOrNull,
};
export interface OfficeCustomer extends AnswerOf<typeof OFFICE_CUSTOMER> {}

export const PosOfficeCustomersDocument = operation<Searched>(
  'query PosOfficeCustomers($locationId: ID!, $search: String)',
)({
  customers: listOf({
    $: 'locationId: $locationId, search: $search, excludeHiddenAddresses: true',
    ...OFFICE_CUSTOMER,
  }),
});

const OFFICE_ADDRESS = { customerId: text, ...ADDRESS };
export interface OfficeAddress extends AnswerOf<typeof OFFICE_ADDRESS> {}

export const PosOfficeLocationAddressesDocument = operation<{ locationId: string }>(
  'query PosOfficeLocationAddresses($locationId: ID!)',
)({ locationAddresses: listOf({ $: 'locationId: $locationId', ...OFFICE_ADDRESS }) });

export const PosOfficeCustomerAddressesDocument = operation<{ locationId: string; customerId: string }>(
  'query PosOfficeCustomerAddresses($locationId: ID!, $customerId: ID!)',
)({ addresses: listOf({ $: 'locationId: $locationId, customerId: $customerId', ...OFFICE_ADDRESS }) });

/** The office's customers belong to no one location: where it is asked from travels inside the input. */
interface Offices<Input> {
  input: Input & { locationId: string };
}

export const PosCreateOfficeLiteCustomerDocument = operation<Offices<LiteCustomerInput>>(
  'mutation PosCreateOfficeLiteCustomer($input: CreateLiteCustomerInput!)',
)({ createLiteCustomer: { $: 'input: $input', ...OFFICE_CUSTOMER } });

export const PosPromoteOfficeCustomerDocument = operation<Offices<PromoteCustomerInput>>(
  'mutation PosPromoteOfficeCustomer($input: PromoteCustomerInput!)',
)({ promoteCustomer: { $: 'input: $input', id: text } });

export const PosCreateOfficeAddressDocument = operation<Offices<CustomerAddressInput>>(
  'mutation PosCreateOfficeAddress($input: CreateAddressInput!)',
)({ createAddress: { $: 'input: $input', ...NEW_ADDRESS } });
