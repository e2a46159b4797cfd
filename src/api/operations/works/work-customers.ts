import type { Selection } from '../../fields-of';
import type { CustomerKind } from '../../schema-enums';
import { operation } from '../../operation';

// Customers as the pages of works read and write them: a technician's own, or the office's.

export interface WorkCustomerAddress {
  id: string;
  label: string | null;
  street: string;
  houseNumber: string | null;
  postalCode: string;
  city: string;
  province: string | null;
  country: string;
  latitude: number | null;
  longitude: number | null;
}

const NEW_ADDRESS: Selection<NewCustomerAddress> = {
  id: true,
  label: true,
  street: true,
  houseNumber: true,
  postalCode: true,
  city: true,
  province: true,
  country: true,
};
const ADDRESS: Selection<WorkCustomerAddress> = { ...NEW_ADDRESS, latitude: true, longitude: true };

export type NewCustomerAddress = Omit<WorkCustomerAddress, 'latitude' | 'longitude'>;

export interface WorkCustomerItem {
  id: string;
  /** Without fiscal data yet. */
  lite: boolean;
  displayName: string;
  firstName: string | null;
  lastName: string | null;
  companyName: string | null;
  phone: string | null;
  addresses: WorkCustomerAddress[];
}

interface Searched {
  locationId: string;
  search: string | null;
}

export const PosMyCustomersDocument = operation<{ myCustomers: WorkCustomerItem[] }, Searched>(
  'query PosMyCustomers($locationId: ID!, $search: String)',
  {
    myCustomers: {
      $: 'locationId: $locationId, search: $search',
      id: true,
      lite: true,
      displayName: true,
      firstName: true,
      lastName: true,
      companyName: true,
      phone: true,
      addresses: ADDRESS,
    },
  },
);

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

export type MyChangedCustomer = Pick<WorkCustomerItem, 'addresses' | 'displayName' | 'id' | 'lite' | 'phone'>;

const MY_CUSTOMER: Selection<MyChangedCustomer> = {
  id: true,
  lite: true,
  displayName: true,
  phone: true,
  addresses: ADDRESS,
};

export const PosCreateMyLiteCustomerDocument = operation<
  { createMyLiteCustomer: MyChangedCustomer },
  Mine<LiteCustomerInput>
>('mutation PosCreateMyLiteCustomer($locationId: ID!, $input: CreateMyLiteCustomerInput!)', {
  createMyLiteCustomer: { $: 'locationId: $locationId, input: $input', ...MY_CUSTOMER },
});

export const PosCreateMyAddressDocument = operation<
  { createMyAddress: NewCustomerAddress },
  Mine<CustomerAddressInput>
>('mutation PosCreateMyAddress($locationId: ID!, $input: CreateMyAddressInput!)', {
  createMyAddress: { $: 'locationId: $locationId, input: $input', ...NEW_ADDRESS },
});

export const PosPromoteMyCustomerDocument = operation<
  { promoteMyCustomer: MyChangedCustomer },
  Mine<PromoteCustomerInput>
>('mutation PosPromoteMyCustomer($locationId: ID!, $input: PromoteMyCustomerInput!)', {
  promoteMyCustomer: { $: 'locationId: $locationId, input: $input', ...MY_CUSTOMER },
});

export interface OfficeCustomer {
  id: string;
  kind: CustomerKind;
  companyName: string | null;
  firstName: string | null;
  lastName: string | null;
  phone: string | null;
}

const OFFICE_CUSTOMER: Selection<OfficeCustomer> = {
  id: true,
  kind: true,
  companyName: true,
  firstName: true,
  lastName: true,
  phone: true,
};

export const PosOfficeCustomersDocument = operation<{ customers: OfficeCustomer[] }, Searched>(
  'query PosOfficeCustomers($locationId: ID!, $search: String)',
  { customers: { $: 'locationId: $locationId, search: $search, excludeHiddenAddresses: true', ...OFFICE_CUSTOMER } },
);

export type OfficeAddress = WorkCustomerAddress & { customerId: string };

export const PosOfficeLocationAddressesDocument = operation<
  { locationAddresses: OfficeAddress[] },
  { locationId: string }
>('query PosOfficeLocationAddresses($locationId: ID!)', {
  locationAddresses: { $: 'locationId: $locationId', customerId: true, ...ADDRESS },
});

export const PosOfficeCustomerAddressesDocument = operation<
  { addresses: OfficeAddress[] },
  { locationId: string; customerId: string }
>('query PosOfficeCustomerAddresses($locationId: ID!, $customerId: ID!)', {
  addresses: { $: 'locationId: $locationId, customerId: $customerId', customerId: true, ...ADDRESS },
});

/** The office's customers belong to no one location: where it is asked from travels inside the input. */
interface Offices<Input> {
  input: Input & { locationId: string };
}

export const PosCreateOfficeLiteCustomerDocument = operation<
  { createLiteCustomer: OfficeCustomer },
  Offices<LiteCustomerInput>
>('mutation PosCreateOfficeLiteCustomer($input: CreateLiteCustomerInput!)', {
  createLiteCustomer: { $: 'input: $input', ...OFFICE_CUSTOMER },
});

export const PosPromoteOfficeCustomerDocument = operation<
  { promoteCustomer: { id: string } },
  Offices<PromoteCustomerInput>
>('mutation PosPromoteOfficeCustomer($input: PromoteCustomerInput!)', {
  promoteCustomer: { $: 'input: $input', id: true },
});

export const PosCreateOfficeAddressDocument = operation<
  { createAddress: NewCustomerAddress },
  Offices<CustomerAddressInput>
>('mutation PosCreateOfficeAddress($input: CreateAddressInput!)', {
  createAddress: { $: 'input: $input', ...NEW_ADDRESS },
});
