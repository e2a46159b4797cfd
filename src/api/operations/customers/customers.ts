import { type AnswerOf, fieldsOf, flag, listOf, number, orNull, text, textOrNull, value } from '../../fields-of';
import type { CustomerKind } from '../../schema-enums';
import { operation } from '../../operation';
import { commandsAnswering } from '../tills/command';

const CUSTOMER_FIELDS = {
  id: text,
  kind: value<CustomerKind>(),
  companyName: textOrNull,
  firstName: textOrNull,
  lastName: textOrNull,
  fiscalCode: textOrNull,
  vatNumber: textOrNull,
  legalStreet: textOrNull,
  legalHouseNumber: textOrNull,
  legalPostalCode: textOrNull,
  legalCity: textOrNull,
  legalProvince: textOrNull,
  pecEmail: textOrNull,
  sdiRecipientCode: textOrNull,
  nickname: textOrNull,
  note: textOrNull,
  archivedAt: textOrNull,
};
export interface ServerCustomer extends AnswerOf<typeof CUSTOMER_FIELDS> {}

export const PosCustomersDocument = operation<{ locationId: string; search?: string; includeArchived?: boolean }>(
  'query PosCustomers($locationId: ID!, $search: String, $includeArchived: Boolean)',
)({
  customers: listOf({
    $: 'locationId: $locationId, search: $search, includeArchived: $includeArchived',
    ...CUSTOMER_FIELDS,
  }),
});

const CUSTOMER_FROM_ACCOUNT_QR = {
  customerFromAccountQr: {
    $: 'locationId: $locationId, token: $token, customerId: $customerId',
    outcome: value<'created' | 'found' | 'linked' | 'merged'>(),
    customer: CUSTOMER_FIELDS,
  },
};
export interface CustomerFromAccountQrAnswer extends AnswerOf<typeof CUSTOMER_FROM_ACCOUNT_QR> {}

/** A mutation, though it reads: the server may create, link or merge customers to answer. */
export const PosCustomerFromAccountQrDocument = operation<{ locationId: string; token: string; customerId?: string }>(
  'mutation PosCustomerFromAccountQr($locationId: ID!, $token: String!, $customerId: ID)',
)(CUSTOMER_FROM_ACCOUNT_QR);

const CONTACT_FIELDS = {
  id: text,
  customerId: text,
  denomination: textOrNull,
  firstName: textOrNull,
  lastName: textOrNull,
  email: textOrNull,
  phone: textOrNull,
  addressId: textOrNull,
  displayName: textOrNull,
  receivesInvoices: flag,
};
export interface ServerContact extends AnswerOf<typeof CONTACT_FIELDS> {}

export const LocationContactsDocument = operation<{ locationId: string }>('query LocationContacts($locationId: ID!)')({
  locationContacts: listOf({ $: 'locationId: $locationId', ...CONTACT_FIELDS }),
});

const ADDRESS_FIELDS = {
  id: text,
  customerId: text,
  street: text,
  houseNumber: textOrNull,
  postalCode: text,
  city: text,
  province: textOrNull,
  label: textOrNull,
};
export interface ServerAddress extends AnswerOf<typeof ADDRESS_FIELDS> {}

export const LocationAddressesDocument = operation<{ locationId: string }>('query LocationAddresses($locationId: ID!)')(
  { locationAddresses: listOf({ $: 'locationId: $locationId', ...ADDRESS_FIELDS }) },
);

const ZONE_FIELDS = {
  id: text,
  name: text,
  postalCodes: listOf(text),
  deliveryFeeCents: number,
  minOrderCents: number,
  extraMinutes: number,
  /** Whole percent. */
  vatRate: number,
  sortOrder: number,
  archivedAt: textOrNull,
};
export interface ServerDeliveryZone extends AnswerOf<typeof ZONE_FIELDS> {}

export const DeliveryZonesDocument = operation<{ locationId: string }>('query DeliveryZones($locationId: ID!)')({
  deliveryZones: listOf({ $: 'locationId: $locationId', ...ZONE_FIELDS }),
});

const COMPANY_FIELDS = {
  vatNumber: text,
  businessName: textOrNull,
  fiscalCode: textOrNull,
  sdiRecipientCode: textOrNull,
  legalStreet: textOrNull,
  legalHouseNumber: textOrNull,
  legalPostalCode: textOrNull,
  legalCity: textOrNull,
  legalProvince: textOrNull,
  legalCountry: textOrNull,
};
export interface ServerCompany extends AnswerOf<typeof COMPANY_FIELDS> {}

export const LookupCompanyByVatNumberDocument = operation<{ locationId: string; vatNumber: string }>(
  'query LookupCompanyByVatNumber($locationId: ID!, $vatNumber: String!)',
)({ lookupCompanyByVatNumber: orNull({ $: 'locationId: $locationId, vatNumber: $vatNumber', ...COMPANY_FIELDS }) });

const customerCommand = commandsAnswering(fieldsOf({ id: text, kind: value<CustomerKind>() }));
const registryCommand = commandsAnswering(fieldsOf({ id: text }));

export const CreateCustomerDocument = customerCommand('createCustomer');
export const UpdateCustomerDocument = customerCommand('updateCustomer');
export const CreateLiteCustomerDocument = customerCommand('createLiteCustomer');
export const PromoteCustomerDocument = customerCommand('promoteCustomer');
export const CreateContactDocument = registryCommand('createContact');
export const UpdateContactDocument = registryCommand('updateContact');
export const CreateAddressDocument = registryCommand('createAddress');
export const UpdateAddressDocument = registryCommand('updateAddress');
export const SetCustomerArchivedDocument = registryCommand('setCustomerArchived');
