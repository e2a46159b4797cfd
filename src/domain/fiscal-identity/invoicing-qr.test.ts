import { expect, test } from 'vitest';
import { parseInvoicingQr } from './invoicing-qr';

test('reads a business', () => {
  const code = {
    anag: {
      piva: '12345678903',
      cf: ' abc ',
      naz: 'it',
      denom: ' Bar Centrale ',
      nome: 'Anna',
      domFisc: { ind: 'Via Roma, 10/B', cap: '20100', com: 'Milano', prov: ' mi ', naz: 'it' },
    },
    SDI: { cod: 'abc1234', pec: 'bar@pec.it' },
  };
  expect(parseInvoicingQr(JSON.stringify(code))).toEqual({
    vatNumber: 'IT12345678903',
    fiscalCode: 'abc',
    businessName: 'Bar Centrale',
    sdiRecipientCode: 'abc1234',
    pecEmail: 'bar@pec.it',
    legalStreet: 'Via Roma',
    legalHouseNumber: '10/B',
    legalPostalCode: '20100',
    legalCity: 'Milano',
    legalProvince: 'MI',
    legalCountry: 'IT',
  });
});

test('reads a person whose other data is missing or no text', () => {
  const code = { anag: { cf: 'ABC', piva: ' ', nome: 'Anna', domFisc: { cap: 20100 } }, SDI: null };
  const { fiscalCode, businessName, ...rest } = parseInvoicingQr(JSON.stringify(code))!;
  expect([fiscalCode, businessName]).toEqual(['ABC', 'Anna']);
  expect(new Set(Object.values(rest))).toEqual(new Set([null]));
});

test.each([
  [{ piva: '123' }, 'IT123'],
  [{ piva: '123', naz: 'de' }, 'DE123'],
  [{ piva: 'gr123', naz: 'IT' }, 'EL123'],
])('the VAT number of %j', (anag, vatNumber) => {
  expect(parseInvoicingQr(JSON.stringify({ anag }))?.vatNumber).toBe(vatNumber);
});

test.each(['', 'https://example.com/r/ABC', 'null', '123', '[{"anag":{"cf":"A"}}]', '{}', '{"anag":{"piva":" "}}'])(
  '%j is no invoicing code',
  (text) => {
    expect(parseInvoicingQr(text)).toBeNull();
  },
);
