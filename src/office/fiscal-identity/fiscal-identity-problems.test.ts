import { expect, test } from 'vitest';
import {
  customerFieldMaxLength,
  fiscalIdentityProblems,
  type FiscalIdentityInput,
  type FiscalIdentityOptions,
} from './fiscal-identity-problems';

const ANNA: FiscalIdentityInput = {
  kind: 'person',
  personDenomination: false,
  companyName: '',
  firstName: 'Anna',
  lastName: 'Bianchi',
  vatNumber: null,
  fiscalCode: null,
  legalStreet: null,
  legalPostalCode: null,
  legalCity: null,
  legalCountry: null,
  sdiRecipientCode: '',
  pecEmail: '',
  isPa: false,
};
const BROKEN = { vatNumber: 'IT1', fiscalCode: 'A', sdiRecipientCode: 'A', pecEmail: 'anna' };

test.each<[name: string, Partial<FiscalIdentityInput>, FiscalIdentityOptions, rules: string[]]>([
  ['a name is enough', {}, {}, []],
  ['both names', { lastName: ' ' }, {}, ['person_name_required']],
  ['a person by denomination', { personDenomination: true }, {}, ['company_name_required']],
  ['a company', { kind: 'company' }, {}, ['company_name_required']],
  [
    'all that can be asked for',
    { vatNumber: 'IT' },
    { requireTaxId: true, requireLegalAddress: true },
    ['tax_id_required', 'legal_address_required'],
  ],
  ['half an address', { legalStreet: 'Via Roma', legalPostalCode: '20100' }, {}, ['legal_address_required']],
  [
    'everything wrong at once',
    BROKEN,
    {},
    ['vat_number_invalid', 'fiscal_code_invalid', 'sdi_code_invalid', 'pec_email_invalid'],
  ],
  ['what was stored like that', BROKEN, { initial: BROKEN }, []],
])('%s', (_name, input, options, rules) => {
  expect(fiscalIdentityProblems({ ...ANNA, ...input }, options)).toEqual(rules);
});

test('only Italian postal codes and foreign tax codes are cut', () => {
  expect(customerFieldMaxLength('IT')).toMatchObject({ postalCode: 5, fiscalCode: undefined });
  expect(customerFieldMaxLength('DE')).toMatchObject({ postalCode: undefined, fiscalCode: 28 });
});
