import { compareItalian } from '../../../domain/catalogue/italian-order';
import { normalizeFiscalCode } from '../../../domain/fiscal-identity/fiscal-code';
import { normalizeVatNumber } from '../../../domain/fiscal-identity/vat-number';
import { searchCatalogue, spreadPattern } from '../../catalogue/search-catalogue';
import type { LocalDb } from '../../local-db';
import { normalizeCustomerValue, normalizeVatValue, type SomeCustomerFields } from '../customer-fields';
import { customerLabel } from '../customer-label';
import { CUSTOMERS } from '../customers';
import { invoiceBlockOf } from '../invoice-block';
import type { CustomerRecord } from '../records';

export interface TaxIds {
  vatNumber: string | null;
  fiscalCode: string | null;
}

/** Of several customers with these ids, one who can get an invoice comes first. */
export function findCustomerByTaxId(db: LocalDb, locationId: string, taxIds: TaxIds): CustomerRecord | null {
  const vatNumber = vatNumberOf(taxIds);
  const fiscalCode = fiscalCodeOf(taxIds);
  if (!vatNumber && !fiscalCode) return null;
  const matches = (customer: SomeCustomerFields) =>
    (vatNumber !== '' && vatNumberOf(customer) === vatNumber) ||
    (fiscalCode !== '' && fiscalCodeOf(customer) === fiscalCode);

  const written = [vatNumber, fiscalCode].filter((id) => id !== '').map(spreadPattern);
  const known = written.flatMap((pattern) =>
    searchCatalogue(db, 'customer', locationId, { patterns: [pattern], matches }),
  );
  const found = CUSTOMERS.readMatching(db, locationId, known, matches);
  const isBlocked = (customer: CustomerRecord) => Number(invoiceBlockOf(customer) !== null);
  const label = (customer: CustomerRecord) => customerLabel(customer, customer.id);
  return found.sort((a, b) => isBlocked(a) - isBlocked(b) || compareItalian(label(a), label(b)))[0] ?? null;
}

const vatNumberOf = ({ vatNumber }: SomeCustomerFields) => normalizeVatNumber(vatNumber ?? '', 'IT');
const fiscalCodeOf = ({ fiscalCode }: SomeCustomerFields) => normalizeFiscalCode(fiscalCode ?? '');

/** The customer whom the typed one would be a second record of. */
export const duplicateCustomerOf = (db: LocalDb, locationId: string, typed: SomeCustomerFields) =>
  findCustomerByTaxId(db, locationId, {
    vatNumber: normalizeVatValue(typed.vatNumber),
    fiscalCode: normalizeCustomerValue(typed.fiscalCode),
  });
