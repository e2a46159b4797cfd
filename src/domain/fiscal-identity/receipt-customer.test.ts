import { expect, test } from 'vitest';
import { receiptCustomerFiscalId } from './receipt-customer';

const vatNumber = (value: string) => ({ ok: true, id: { type: 'vatNumber', value } });
const fiscalCode = (value: string) => ({ ok: true, id: { type: 'fiscalCode', value } });
const refused = (reason: string) => ({ ok: false, reason });

test.each([
  ['it 123.456.789-03', 'MRTMTT25D09F205Z', vatNumber('12345678903')],
  ['IT123456789', 'mrtmtt25d09f205z', fiscalCode('MRTMTT25D09F205Z')],
  [null, '12345678903', fiscalCode('12345678903')],
  ['DE123456789', null, refused('foreign_vat_no_cf')],
  ['DE123456789', 'MRTMTT', refused('foreign_vat_no_cf')],
  [' ', null, refused('no_fiscal_data')],
])('VAT number %j and codice fiscale %j', (vat, code, answer) => {
  expect(receiptCustomerFiscalId({ vatNumber: vat, fiscalCode: code })).toEqual(answer);
});
