import type { LocalDb } from '../../../../store/local-db';
import { readCustomer } from '../../../../store/customers/customers';
import { findCustomerByTaxId } from '../../../../store/customers/search/find-by-tax-id';
import { currentCustomerId } from '../../../cloud-ids/customer-renames';

/** Of two records that the office made one, the one that is left; null when this till doesn't know it. */
export function remainingCustomerId(db: LocalDb, locationId: string, goneId: string): string | null {
  const renamed = currentCustomerId(goneId);
  if (renamed !== goneId) return renamed;
  const gone = readCustomer(db, locationId, goneId);
  const same = gone && findCustomerByTaxId(db, locationId, gone);
  return same && same.id !== goneId ? same.id : null;
}
