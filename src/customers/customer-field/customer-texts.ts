import { joined } from '../../domain/joined';
import { customerLabel } from '../../store/customers/customer-label';
import { checkoutPickBlockOf } from '../../store/customers/invoice-block';
import type { CustomerRecord } from '../../store/customers/records';

/** "Via Canevari 22, 16137 Genova" */
export function legalAddressText(customer: CustomerRecord): string {
  const street = joined(' ', customer.legalStreet, customer.legalHouseNumber);
  const city = joined(' ', customer.legalPostalCode, customer.legalCity);
  return joined(', ', street, city);
}

/** All that tells whether this is the right customer, on one line. */
export function customerDetails(customer: CustomerRecord): string {
  const { vatNumber, fiscalCode, sdiRecipientCode, pecEmail } = customer;
  const route = sdiRecipientCode ? `SDI ${sdiRecipientCode}` : pecEmail && `PEC ${pecEmail}`;
  const pending = customer.pending ? 'su questa cassa, in attesa di partire' : null;
  return joined(' · ', vatNumber ?? fiscalCode, legalAddressText(customer), route, pending);
}

/** What tells one found customer from another. */
export function foundDetail({ vatNumber, fiscalCode, legalCity, pending }: CustomerRecord): string {
  return joined(' · ', vatNumber ?? fiscalCode ?? 'senza dati fiscali', legalCity, pending ? 'in attesa' : null);
}

const BLOCK_TEXTS = { refused: 'Da controllare in ufficio', lite: 'Senza dati fiscali' };

/** Why a document can't be made out to a customer, or null. */
export function pickBlockText(customer: CustomerRecord): string | null {
  const block = checkoutPickBlockOf(customer);
  return block && BLOCK_TEXTS[block];
}

const NOT_CHOSEN = {
  refused: 'si può scegliere appena il gestionale lo accetta.',
  lite: 'senza dati fiscali non può avere il documento. Cerca il nome e premi «Completa».',
};

/** What to say when somebody was saved to be chosen, and no document can be made out to them yet; null for anybody else. */
export function notChosenText(customer: CustomerRecord): string | null {
  const block = checkoutPickBlockOf(customer);
  return block && `${customerLabel(customer, 'Questo cliente')}: ${NOT_CHOSEN[block]}`;
}

/** The name before, in and after the first place where it says what was typed. */
export function splitAtMatch(name: string, typed: string): [before: string, match: string, after: string] {
  const start = name.toLowerCase().indexOf(typed.toLowerCase());
  if (typed === '' || start < 0) return [name, '', ''];
  const end = start + typed.length;
  return [name.slice(0, start), name.slice(start, end), name.slice(end)];
}
