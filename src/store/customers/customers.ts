import type { CustomerKind } from '../../api/schema-enums';
import { parseJsonRecord } from '../../domain/json';
import type { LocalDb } from '../local-db';
import { normalizeCustomerFields, type CustomerFields } from './customer-fields';
import type { CustomerConflict, CustomerRecord } from './records';
import { seenRecords, type OwnCopyWrite } from './seen-records';

export const CUSTOMERS = seenRecords({
  kind: 'customer',
  fieldsOf: normalizeCustomerFields,
  factsOf: ({ known, copy, locationId }) => ({
    locationId,
    isLite: (copy?.kind ?? known?.kind) === 'lite',
    conflicts: conflictsOf(copy?.refused_detail ?? null),
  }),
});

function conflictsOf(refusal: string | null): CustomerConflict[] {
  const { conflicts } = parseJsonRecord(refusal);
  if (!Array.isArray(conflicts)) return [];
  return conflicts
    .filter((conflict) => typeof conflict?.id === 'string')
    .map(({ id, locationId }) => ({ id, locationId: typeof locationId === 'string' ? locationId : null }));
}

export const readCustomer = (db: LocalDb, locationId: string, customerId: string): CustomerRecord | null =>
  CUSTOMERS.readByIds(db, locationId, [customerId])[0] ?? null;

export const upsertLocalCustomerFields = (
  db: LocalDb,
  customer: OwnCopyWrite<CustomerFields> & { kind: CustomerKind },
): void => CUSTOMERS.write(db, customer, customer.kind);
