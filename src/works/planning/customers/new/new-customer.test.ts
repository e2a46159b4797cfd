import { expect, it } from 'vitest';
import { customerAddressInput, EMPTY_ADDRESS, withCountry } from './address-draft';
import { liteCustomerInput, NEW_CUSTOMER, type LiteCustomerDraft } from './lite-customer';

const BAR = { companyName: ' Bar Pré ' };
const PRE = { ...EMPTY_ADDRESS, street: ' Via Pré ', postalCode: '16126', city: 'Genova', label: ' ' };
const SENT = { street: 'Via Pré', postalCode: '16126', city: 'Genova', houseNumber: null, label: null, province: null };

it.each<[what: string, draft: Partial<LiteCustomerDraft>, problem: string]>([
  ['a company without a name', { companyName: ' ', firstName: 'Ada', lastName: 'Re' }, 'company_required'],
  ['half a person', { ...BAR, kind: 'person', firstName: 'Ada' }, 'person_required'],
  ['a phone alone', { ...BAR, phone: '010' }, 'email_required'],
  ['an email alone', { ...BAR, email: 'bar@posta.test' }, 'phone_required'],
  ['an email without a dot', { ...BAR, phone: '010', email: 'bar@posta' }, 'email_invalid'],
  ['a city alone', { ...BAR, address: { ...EMPTY_ADDRESS, city: 'Genova' } }, 'address_partial'],
  ['a house without its street', { ...BAR, address: { ...EMPTY_ADDRESS, houseNumber: '7' } }, 'address_partial'],
])('sends nothing about %s', (_what, draft, problem) => {
  expect(liteCustomerInput({ ...NEW_CUSTOMER, ...draft })).toEqual({ ok: false, problem });
});

it('sends of a new customer what is whole', () => {
  const inputOf = (draft: Partial<LiteCustomerDraft>) => liteCustomerInput({ ...NEW_CUSTOMER, ...BAR, ...draft });
  expect(inputOf({ email: ' ' })).toEqual({ ok: true, input: { companyName: 'Bar Pré' } });
  expect(inputOf({ phone: '010', email: ' bar@posta.test ', address: PRE })).toEqual({
    ok: true,
    input: {
      companyName: 'Bar Pré',
      contact: { email: 'bar@posta.test', phone: '010' },
      address: { ...SENT, country: 'IT' },
    },
  });
});

it('asks for a whole address, with a province of its own country', () => {
  expect(customerAddressInput('bar', { ...PRE, postalCode: ' ' })).toEqual({ ok: false, problem: 'address_required' });
  const french = withCountry({ ...PRE, province: 'GE' }, 'FR');
  expect(customerAddressInput('bar', french)).toEqual({
    ok: true,
    input: { customerId: 'bar', ...SENT, country: 'FR' },
  });
});
