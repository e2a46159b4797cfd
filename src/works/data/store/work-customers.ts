import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { parseJson } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';

// A phone without a network still has to know whom somebody works for. The customers are kept with the works, and go
// with them.

/**
 * What the works on the device are to know of their customers from now on. Answers the works whose customer lacked
 * something for an invoice, as far as anybody knew, and lacks nothing now.
 */
export function keepWorkCustomers(db: LocalDb, locationId: string, customers: readonly WorkCustomerItem[]): string[] {
  const wanted = new Set(customerIdsOf(db, locationId));
  return db.transaction(() => {
    const known = customers.filter(({ id }) => wanted.has(id));
    const completed = db.all<{ id: string }>(
      `SELECT id FROM field_work WHERE location_id = ? AND snapshot ->> '$.customer.lite' IS NOT 0
        AND snapshot ->> 'customerId' IN (SELECT value FROM json_each(?))`,
      [locationId, JSON.stringify(known.filter(({ lite }) => !lite).map(({ id }) => id))],
    );
    for (const customer of known) {
      db.run(
        `UPDATE field_work SET snapshot = json_set(snapshot, '$.customer', json(?1))
          WHERE location_id = ?2 AND snapshot ->> 'customerId' = ?3 AND snapshot -> '$.customer' IS NOT json(?1)`,
        [JSON.stringify(customer), locationId, customer.id],
      );
    }
    return completed.map(({ id }) => id);
  });
}

const customerIdsOf = (db: LocalDb, locationId: string): string[] =>
  db
    .all<{ id: string }>(
      `SELECT DISTINCT snapshot ->> 'customerId' AS id FROM field_work
        WHERE location_id = ? AND snapshot ->> 'customerId' IS NOT NULL`,
      [locationId],
    )
    .map(({ id }) => id);

export const readWorkCustomers = (db: LocalDb, locationId: string): WorkCustomerItem[] =>
  db
    .all<{ customer: string }>(
      `SELECT DISTINCT snapshot -> '$.customer' AS customer FROM field_work
        WHERE location_id = ? AND snapshot ->> '$.customer.id' = snapshot ->> 'customerId'`,
      [locationId],
    )
    .map(({ customer }) => parseJson(customer) as WorkCustomerItem);

/** Whether a work's customer is unknown, or may have been completed since: then the cloud is worth asking. */
export const lacksWorkCustomers = (db: LocalDb, locationId: string): boolean => {
  const known = new Set(
    readWorkCustomers(db, locationId)
      .filter(({ lite }) => !lite)
      .map(({ id }) => id),
  );
  return customerIdsOf(db, locationId).some((id) => !known.has(id));
};
