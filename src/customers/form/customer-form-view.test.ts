import { expect, it } from 'vitest';
import { type CustomerFields, emptyCustomerFields } from '../../store/customers/customer-fields';
import type { CustomerRecord } from '../../store/customers/records';
import { startingDraft, withDenominationToggled, withKind, withText } from './customer-draft';
import { customerFormView } from './customer-form-view';

const STORED: CustomerRecord = {
  ...emptyCustomerFields(),
  id: 'bar',
  locationId: 'porto',
  companyName: 'Bar Roma',
  vatNumber: 'IT00000000001',
  isLite: false,
  origin: null,
  pending: false,
  syncedAt: null,
  refusedRule: null,
  conflicts: [],
};

const viewOf = (stored: CustomerRecord | null, typed: Partial<CustomerFields>) => {
  const draft = startingDraft(stored, null);
  return customerFormView({ ...draft, fields: { ...draft.fields, ...typed } }, { mayWrite: true });
};

it('blames nobody for a form that has just opened', () => {
  expect(viewOf(null, {})).toMatchObject({
    title: 'Nuovo cliente',
    banners: [],
    missing: 'La ragione sociale, oppure nome e cognome.',
  });
});

const ADDRESS = { legalStreet: 'Via Roma', legalPostalCode: '16121', legalCity: 'Genova' };

it.each([
  { typed: { firstName: 'Ugo' }, says: 'Per salvare mancano: cognome', wrong: ['lastName', 'companyName'] },
  { typed: { companyName: 'Bo', vatNumber: '01784500991' }, says: 'codice paese della partita IVA' },
  { typed: { companyName: 'Bo', legalStreet: 'Via Roma' }, says: 'mancano: CAP, città.' },
  {
    typed: { companyName: 'Bo', vatNumber: 'IT01784500991', ...ADDRESS, legalHouseNumber: '1°' },
    says: 'un civico senza «°»',
    wrong: ['legalHouseNumber'],
  },
  {
    typed: { companyName: 'B'.repeat(81), vatNumber: 'IT01784500991' },
    says: 'una ragione sociale di al massimo 80 caratteri (ora 81)',
  },
  { typed: { companyName: 'Bo', vatNumber: 'IT01784500991' }, says: 'non la fattura' },
  {
    typed: { companyName: 'Bo', sdiRecipientCode: 'ABC', pecEmail: 'giulia' },
    says: 'mancano: un codice destinatario di 7 caratteri, una PEC valida.',
    wrong: ['sdiRecipientCode', 'pecEmail'],
  },
  { typed: { companyName: 'Comune', sdiRecipientCode: 'UFY9MH', pecEmail: 'a@pec.it' }, says: '' },
])('a new customer with $typed: $says', ({ typed, says, wrong }) => {
  const { banners, wrongFields } = viewOf(null, typed);
  expect(banners.map(({ text }) => text).join()).toContain(says);
  if (wrong) expect([...wrongFields]).toEqual(wrong);
});

it('accepts what is stored, and warns of losing the tax ids', () => {
  expect(viewOf({ ...STORED, sdiRecipientCode: 'ABC' }, { note: 'x' }).missing).toBeNull();
  expect(viewOf(STORED, { vatNumber: 'IT00000000002' }).missing).toBe('Una partita IVA valida per il suo paese.');
  const demoted = viewOf(STORED, { vatNumber: 'IT' });
  expect([demoted.missing, demoted.saveLabel, demoted.banners.length]).toEqual([null, 'Salva come nominativo', 1]);
});

it('keeps one kind of name', () => {
  const company = withText(startingDraft(null, null), 'companyName', 'Ugo Bo');
  const person = withText(withKind(company, 'person'), 'firstName', 'Ugo');
  expect(person.fields).toMatchObject({ companyName: null, firstName: 'Ugo' });
  expect(withDenominationToggled(person)).toMatchObject({ byDenomination: true, fields: { firstName: null } });
});
