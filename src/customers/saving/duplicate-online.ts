import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosCustomersDocument, type ServerCustomer } from '../../api/operations/customers/customers';
import { normalizeFiscalCode } from '../../domain/fiscal-identity/fiscal-code';
import { normalizeVatNumber, sameVatNumber, stripVatPrefix } from '../../domain/fiscal-identity/vat-number';
import { log } from '../../platform/log';
import {
  normalizeCustomerFields,
  normalizeVatValue,
  type SomeCustomerFields,
} from '../../store/customers/customer-fields';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import { duplicateCustomerOf } from '../../store/customers/search/find-by-tax-id';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { tillInstant } from '../../store/till-time';
import { writeServerCopies } from './server-copies';

/** The customer whom a new one would be a second record of. */
export interface DuplicateMatch {
  customer: CustomerRecord;
  archived: boolean;
}

/** Somebody is waiting to save. */
export const ONLINE_DUPLICATE_TIMEOUT_MS = 3000;

type TaxIds = Pick<SomeCustomerFields, 'fiscalCode' | 'vatNumber'>;

/**
 * Looks for a customer with the same VAT number or fiscal code, in the cloud first and then on this till. The cloud has
 * a moment to answer; without it the till decides alone.
 */
export async function duplicateCustomerOnline(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  fields: TaxIds,
  timeoutMs = ONLINE_DUPLICATE_TIMEOUT_MS,
): Promise<DuplicateMatch | null> {
  const vatNumber = normalizeVatNumber(normalizeVatValue(fields.vatNumber) ?? '', 'IT');
  const fiscalCode = normalizeFiscalCode(fields.fiscalCode ?? '');
  const isSame = (other: ServerCustomer) =>
    (vatNumber !== '' && other.vatNumber !== null && sameVatNumber(other.vatNumber, vatNumber)) ||
    (fiscalCode !== '' && other.fiscalCode !== null && normalizeFiscalCode(other.fiscalCode) === fiscalCode);

  let abandoned = false;
  async function searchCloud(): Promise<ServerCustomer[]> {
    for (const search of [stripVatPrefix(vatNumber), fiscalCode].filter(Boolean)) {
      const askedAt = tillInstant(db);
      const { customers } = await executor.execute(PosCustomersDocument, { locationId, search, includeArchived: true });
      if (abandoned) return [];
      const matches = customers.filter(isSame);
      writeServerCopies(db, locationId, matches.filter(isActive), askedAt);
      if (matches.length > 0) return matches;
    }
    return [];
  }

  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeUp = new Promise<[]>((resolve) => {
    timer = setTimeout(() => {
      abandoned = true;
      log.warn('clienti: controllo online senza risposta, resta quello locale', `${timeoutMs} ms`);
      resolve([]);
    }, timeoutMs);
  });
  const search = searchCloud().catch((error) => {
    // The cloud may have found somebody, whom this till couldn't write down.
    if (error instanceof DiskError) throw error;
    if (!abandoned) log.warn('clienti: controllo online non riuscito, resta quello locale', error);
    return [];
  });
  const matches = await Promise.race([search, timeUp]).finally(() => clearTimeout(timer));

  const archived = matches.filter((match) => !isActive(match));
  let customer = duplicateCustomerOf(db, locationId, fields);
  // The till's list may be older than the archiving. The office may have kept another record of the same customer.
  if (archived.some(({ id }) => id === customer?.id)) {
    const kept = matches.find(isActive);
    customer = kept ? readCustomer(db, locationId, kept.id) : null;
  }
  if (customer) return { customer, archived: false };
  return archived[0] ? { customer: serverCustomerOf(archived[0], locationId), archived: true } : null;
}

const isActive = ({ archivedAt }: ServerCustomer): boolean => archivedAt == null;

const serverCustomerOf = (customer: ServerCustomer, locationId: string): CustomerRecord => ({
  ...normalizeCustomerFields(customer),
  id: customer.id,
  locationId,
  isLite: customer.kind === 'lite',
  origin: 'server',
  pending: false,
  syncedAt: null,
  refusedRule: null,
  conflicts: [],
});
