import { expect, test } from 'vitest';
import { fatturaPaCustomerProblems, type EInvoiceProblem } from './e-invoice-problems';
import type { FiscalIdentity } from './fiscal-identity';

test.each<[FiscalIdentity, EInvoiceProblem[]]>([
  [
    { companyName: ` ${'a'.repeat(80)} `, legalStreet: 'Località 10°', legalPostalCode: '20100', legalProvince: 'mi' },
    [],
  ],
  [{ companyName: `${'a'.repeat(78)}€` }, [{ rule: 'sdi_text_too_long', field: 'companyName', max: 80, length: 81 }]],
  [
    { firstName: 'Łukasz Ł寿', legalHouseNumber: '10° Ł' },
    [
      { rule: 'sdi_text_unrepresentable', field: 'firstName', characters: 'Ł寿' },
      { rule: 'sdi_text_unrepresentable', field: 'legalHouseNumber', characters: 'Ł°' },
    ],
  ],
  [
    { legalPostalCode: '2010', legalProvince: 'Milano' },
    [
      { rule: 'sdi_postal_code_invalid', field: 'legalPostalCode' },
      { rule: 'sdi_province_invalid', field: 'legalProvince' },
    ],
  ],
  [{ legalCountry: 'DE', legalPostalCode: '2010', legalProvince: 'Bayern', vatNumber: 'DE123', fiscalCode: '?' }, []],
  [{ legalCountry: 'DE', vatNumber: 'DE' }, [{ rule: 'foreign_tax_id_invalid', field: 'vatNumber' }]],
  [{ legalCountry: 'DE', fiscalCode: '?' }, [{ rule: 'foreign_tax_id_invalid', field: 'fiscalCode' }]],
])('%j', (customer, problems) => {
  expect(fatturaPaCustomerProblems(customer)).toEqual(problems);
});
