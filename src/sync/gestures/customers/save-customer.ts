import { customerKindOf } from '../../../domain/fiscal-identity/customer-problems';
import { newId } from '../../../platform/random/new-id';
import {
  changedCustomerFields,
  normalizeCustomerFields,
  type CustomerFields,
} from '../../../store/customers/customer-fields';
import { readCustomer, upsertLocalCustomerFields } from '../../../store/customers/customers';
import type { LocalDb } from '../../../store/local-db';
import { createCustomerCommand, updateCustomerCommand } from '../../outbox/commands/customer-commands';
import { currentCustomerId } from '../../cloud-ids/customer-renames';
import { enqueue } from '../../outbox/queue/enqueue';
import { gestureTime } from '../gesture';
import { correctRefused } from './correct-refused';
import { knownValues } from './known-values';

export interface NewCustomer {
  locationId: string;
  fields: CustomerFields;
}

/** Keeps a customer under an id that the cloud is to take over. The form has checked the fields. */
export function doCreateCustomer(db: LocalDb, { locationId, fields }: NewCustomer): string {
  const id = newId();
  const occurredAt = gestureTime();
  const known = normalizeCustomerFields(fields);
  db.transaction(() => {
    upsertLocalCustomerFields(db, { id, locationId, origin: 'device', kind: customerKindOf(known), fields: known });
    enqueue(db, createCustomerCommand({ variables: { id, locationId, ...knownValues(known) }, occurredAt }));
  });
  return id;
}

/** Corrects a customer and answers what changed. The cloud is told that alone, so it undoes no correction of others. */
export function doUpdateCustomer(
  db: LocalDb,
  locationId: string,
  customerId: string,
  fields: CustomerFields,
): Partial<CustomerFields> {
  const id = currentCustomerId(customerId);
  const before = readCustomer(db, locationId, id);
  if (before === null) throw new Error(`local_customer: questo cliente non è su questa cassa: ${customerId}`);
  const changes = changedCustomerFields(before, fields);
  const editedAt = gestureTime();
  db.transaction(() => {
    const isCorrected = correctRefused(db, id, id, changes, normalizeCustomerFields(fields));
    if (!isCorrected && Object.keys(changes).length === 0) return;
    upsertLocalCustomerFields(db, { id, locationId, origin: 'server', kind: customerKindOf(fields), fields });
    if (isCorrected) return;
    enqueue(db, updateCustomerCommand({ variables: { id, locationId, ...changes, editedAt }, occurredAt: editedAt }));
  });
  return changes;
}
