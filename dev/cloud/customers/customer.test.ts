import { beforeEach, expect, it } from 'vitest';
import {
  CreateCustomerDocument,
  CreateLiteCustomerDocument,
  PosCustomerFromAccountQrDocument,
  PosCustomersDocument,
  PromoteCustomerDocument,
  UpdateCustomerDocument,
} from '../../../src/api/operations/customers/customers';
import { askAs } from '../ask-as';
import { createCloud, type Cloud } from '../cloud';
import { osteria } from '../demo/osteria';

let cloud: Cloud;
let ask: ReturnType<typeof askAs>;
beforeEach(() => {
  cloud = createCloud(osteria());
  ask = askAs(cloud, 'marta');
});

const GIULIA = { id: 'cliente-1', fiscalCode: 'PRDGLI84E52D969I' };
const input = (fields: object) => ({ input: { id: 'new', locationId: 'porto', ...fields } });

it.each([
  { fields: { firstName: 'Ugo', lastName: 'Bo' }, rule: undefined },
  { fields: { firstName: 'Ugo' }, rule: 'first_name_requires_last_name' },
  { fields: { lastName: 'Bo' }, rule: 'last_name_requires_first_name' },
  { fields: { companyName: 'Bo Srl', lastName: 'Bo' }, rule: 'customer_type_conflict' },
  { fields: { nickname: 'il Bo' }, rule: 'customer_type_missing' },
  { fields: { companyName: 'Bo Srl', vatNumber: 'IT01784500991' }, rule: undefined },
  { fields: { companyName: 'Bo Srl', vatNumber: 'IT01784500992' }, rule: 'vat_number_invalid' },
  { fields: { companyName: 'Bo GmbH', vatNumber: 'DE136695976' }, rule: undefined },
  { fields: { id: 'cliente-2', companyName: 'Bo Srl' }, rule: 'customer_id_taken' },
  {
    fields: { companyName: 'Bo Srl', fiscalCode: GIULIA.fiscalCode },
    rule: 'customer_fiscal_duplicate',
    details: { conflicts: [{ id: GIULIA.id, locationId: 'porto' }] },
  },
])('a new customer with $fields: $rule', ({ fields, rule, details }) => {
  const { refusal } = ask(CreateCustomerDocument, input(fields));
  expect(refusal).toEqual(rule && { code: 'CUSTOMER_INVALID', rule, ...(details && { details }) });
});

it('answers the customer it knows to a till that made the same one offline', () => {
  const fields = { firstName: 'Giulia', lastName: 'Parodi', fiscalCode: GIULIA.fiscalCode, adoptExisting: true };
  expect(ask(CreateCustomerDocument, input(fields)).data).toEqual({
    createCustomer: { id: GIULIA.id, kind: 'fiscal' },
  });
});

it('changes only what is given, and clears with null', () => {
  const editedAt = '2026-03-01T18:30:00.000Z';
  ask(UpdateCustomerDocument, input({ id: GIULIA.id, fiscalCode: null, nickname: 'Giù', editedAt }));
  expect(cloud.state.customers.get(GIULIA.id)).toMatchObject({ kind: 'lite', firstName: 'Giulia', nickname: 'Giù' });
  expect(ask(PromoteCustomerDocument, input({ id: GIULIA.id })).refusal).toMatchObject({
    rule: 'fiscal_identifier_required',
  });
});

it('takes a guest for a delivery whole or not at all', () => {
  const contact = { id: 'contatto-1', phone: '010555' };
  const guest = input({
    firstName: 'Ugo',
    contact,
    address: { id: 'a', street: 'Via Roma', postalCode: '16121', city: 'Genova' },
  });
  expect(ask(CreateLiteCustomerDocument, guest).refusal).toMatchObject({ rule: 'contact_id_taken' });
  expect([cloud.state.customers.get('new'), cloud.state.addresses.get('a')]).toEqual([undefined, undefined]);
});

it("makes, finds and merges the customer behind a guest's own code", () => {
  const [unknown, known] = [...cloud.state.guestAccounts].map(({ id }) => id) as [string, string];
  const read = (token: string, customerId?: string) =>
    ask(PosCustomerFromAccountQrDocument, { locationId: 'porto', token, customerId }).data!.customerFromAccountQr;
  const { id } = read(unknown).customer;
  expect([read(unknown).outcome, read(unknown).customer.id]).toEqual(['found', id]);
  expect(read(known, 'cliente-3')).toMatchObject({ outcome: 'merged', customer: { id: 'cliente-3' } });
  expect(read(known).customer.id).toBe('cliente-3');
  expect(ask(PosCustomersDocument, { locationId: 'porto', search: 'parodi' }).data!.customers).toEqual([]);
});

it.each([
  { card: 0, customerId: 'cliente-1', rule: 'two_accounts' },
  { card: 1, customerId: 'cliente-2', rule: 'fiscal_identity_differs' },
  { card: 0, customerId: 'cliente-archiviato', rule: 'account_qr_card_archived' },
  { card: 1, customerId: 'cliente-archiviato', rule: 'merge_keep_archived' },
])('refuses to link card $card to $customerId: $rule', ({ card, customerId, rule }) => {
  const token = [...cloud.state.guestAccounts][card]!.id;
  const { refusal } = ask(PosCustomerFromAccountQrDocument, { locationId: 'porto', token, customerId });
  expect(refusal).toMatchObject({ rule });
});
