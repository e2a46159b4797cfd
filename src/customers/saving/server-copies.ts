import type { CustomerKind } from '../../api/schema-enums';
import type { ServerCustomer } from '../../api/operations/customers/customers';
import { carryEditsAcceptedSince, carryIntoCatalogue } from '../../store/customers/catalogue-copies';
import { normalizeCustomerFields, type CustomerFields } from '../../store/customers/customer-fields';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { houseInstant } from '../../store/server-clock';
import { tillInstant } from '../../store/till-time';
import { setCustomerArchivedCommand } from '../../sync/outbox/commands/customer-commands';
import { UNSETTLED } from '../../sync/outbox/queue/command-state';
import { enqueue } from '../../sync/outbox/queue/enqueue';

type Known = CustomerFields & { id: string; kind: CustomerKind };

/**
 * Keeps what the cloud has just said about customers, so that the till knows them before its next list. What was edited
 * here always stays; `askedAt` is when the question left, since the cloud may have taken an edit meanwhile.
 */
export function writeServerCopies(
  db: LocalDb,
  locationId: string,
  customers: readonly ServerCustomer[],
  askedAt?: string,
): void {
  if (customers.length === 0) return;
  const at = tillInstant(db);
  db.transaction(() => {
    for (const customer of customers) keepCopy(db, locationId, customer, at);
    if (askedAt !== undefined) carryEditsAcceptedSince(db, 'customer', locationId, askedAt);
  });
}

/** A copy counts only where the catalogue has no such record: where it has one, that has to say the same. */
function keepCopy(db: LocalDb, locationId: string, customer: Known, at: string): void {
  const fields = normalizeCustomerFields(customer);
  db.run(
    `INSERT OR IGNORE INTO local_customer (id, kind, location_id, origin, fields, created_at, updated_at, synced_at)
      VALUES (?, ?, ?, 'server', ?, ?, ?, ?)`,
    [customer.id, kindOf(customer), locationId, JSON.stringify(fields), at, at, at],
  );
  carryIntoCatalogue(db, 'customer', locationId, customer.id, { ...fields });
}

const kindOf = ({ kind }: Pick<Known, 'kind'>): CustomerKind => (kind === 'lite' ? 'lite' : 'fiscal');

/** After two records have become one. What this till still has to tell the cloud about the customer stays as it is. */
export function refreshServerCopy(db: LocalDb, customer: ServerCustomer): void {
  const at = tillInstant(db);
  db.run(
    `UPDATE local_customer SET fields = ?, kind = ?, updated_at = ?, synced_at = ?
      WHERE id = ? AND synced_at IS NOT NULL AND refused_rule IS NULL AND NOT EXISTS (
        SELECT 1 FROM outbox_command WHERE state IN ${UNSETTLED} AND (order_id = local_customer.id OR
          CASE WHEN json_valid(variables) THEN local_customer.id IN (variables ->> '$.id', variables ->> '$.customerId') END))`,
    [JSON.stringify(normalizeCustomerFields(customer)), kindOf(customer), at, at, customer.id],
  );
}

/** Takes a customer back from the archive, under whatever else is saved about them in the same transaction. */
export function reviveArchivedCustomer(db: LocalDb, locationId: string, customer: CustomerRecord): void {
  const occurredAt = houseInstant();
  db.transaction(() => {
    keepCopy(db, locationId, { ...customer, kind: customer.isLite ? 'lite' : 'fiscal' }, occurredAt);
    const variables = { id: customer.id, locationId, archived: false };
    enqueue(db, setCustomerArchivedCommand({ variables, occurredAt }));
  });
}
