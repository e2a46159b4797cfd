import { expect, it } from 'vitest';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { emptyCustomerFields } from '../../store/customers/customer-fields';
import { applyCompanyData, companyDataNotice, describeCompanyDataEffect } from './company-data';
import { companyLookupBlockedReason, companyLookupErrorMessage } from './company-lookup';
import { createInvoicingQrReader } from './invoicing-qr-reader';

const ANNA = { ...emptyCustomerFields(), firstName: 'Anna', pecEmail: 'anna@pec.it', sdiRecipientCode: 'ABC1234' };

it('fills what the source knows, as an invoice can hold it, and leaves the rest', () => {
  const data = {
    vatNumber: '01784500991',
    businessName: 'Bar Roma',
    sdiRecipientCode: ' ',
    legalStreet: `${'V'.repeat(57)}€!`,
  };
  expect(applyCompanyData(ANNA, data)).toEqual({
    ...ANNA,
    firstName: null,
    companyName: 'Bar Roma',
    vatNumber: 'IT01784500991',
    legalStreet: `${'V'.repeat(57)}€`,
  });
  expect(companyDataNotice('qr', describeCompanyDataEffect(ANNA, data)).text).toContain("ora è un'azienda");
  expect(describeCompanyDataEffect(ANNA, { vatNumber: '1' }).switchedToCompany).toBe(false);
});

it('hands over one code an opening, and complains once about one that stays in front', () => {
  const reader = createInvoicingQrReader();
  const code = JSON.stringify({ anag: { cf: 'ABC' } });
  const kinds = ['menu', 'menu', 'wifi', 'menu', code, code, 'menu'].map((text) => reader.read(text).kind);
  const wrong = 'not_invoicing_qr';
  expect(kinds).toEqual([wrong, 'ignored', wrong, wrong, 'data', 'ignored', 'ignored']);
});

const answered = (code?: string, rule?: string) =>
  new GraphqlRequestError('no', { serverAnswered: true, code, extensions: { rule } });

it.each([
  [new TypeError('Failed to fetch'), 'serve la connessione'],
  [new GraphqlRequestError('HTTP 503', { httpStatus: 503 }), 'serve la connessione'],
  [answered('PERMISSION_DENIED'), 'Non hai il permesso'],
  [answered('COMPANY_LOOKUP_FAILED', 'company_not_found'), 'Nessuna azienda'],
  [answered('COMPANY_LOOKUP_FAILED', 'other'), 'Non è stato possibile'],
  [answered(), 'Non è stato possibile'],
])('says why the lookup failed: %s', (error, text) => {
  expect(companyLookupErrorMessage(error)).toContain(text);
});

it('looks up no bare country', () => {
  expect(companyLookupBlockedReason({ vatNumber: 'IT', loading: false })).toContain('Scrivi prima');
  expect(companyLookupBlockedReason({ vatNumber: 'IT0', loading: false })).toBeUndefined();
});
