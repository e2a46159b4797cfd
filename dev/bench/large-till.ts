import { replaceCatalog } from '../../src/store/catalogue/catalogue-store';
import { readCustomers } from '../../src/store/catalogue/readers/customers';
import { openTillDb } from '../../src/store/db/open-till';
import { syncCatalog } from '../../src/store/catalogue/download/sync-catalog';
import { syncCustomers } from '../../src/store/catalogue/syncs/sync-customers';
import type { CatalogCustomer } from '../../src/store/catalogue/records';
import { createCloud } from '../cloud/cloud';
import { largeOsteria } from '../cloud/demo/large';
import { executorAs } from '../cloud/executor-as';

export const LOCATION = 'porto';

const OLD_ORDERS = 50_000;
const LINES_EACH = 4;

/** A till after years of service: a large catalogue, everybody who ever ate here, and every order they paid. */
export async function openLargeTill(folder: string, products: number) {
  const db = openTillDb('till.sqlite', folder);
  const cloud = executorAs(createCloud(largeOsteria(products)), 'marta');
  for (const download of [syncCatalog, syncCustomers]) {
    const result = await download(cloud, db, LOCATION);
    if (result.status !== 'applied') throw new Error(`The download ended "${result.status}"`);
  }
  replaceCatalog(db, 'contact', LOCATION, readCustomers(db, LOCATION).map(contactOf), '2026-01-01T12:00:00.000Z');
  db.transaction(() => {
    const numbers = `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?)`;
    db.run(
      `${numbers} INSERT INTO work_order (id, location_id, channel, people, status, local_updated_at, created_at)
        SELECT 'old-' || i, ?, 'dine_in', 2, 'closed', '2026-01-01T12:00:00.000Z', '2026-01-01T12:00:00.000Z' FROM n`,
      [OLD_ORDERS, LOCATION],
    );
    db.run(
      `${numbers} INSERT INTO work_order_item (id, order_id, type, status, name, unit_price_cents, quantity,
          vat_rate_basis_points, sort_index)
        SELECT 'line-' || i, 'old-' || ((i - 1) / ${LINES_EACH} + 1), 'standard', 'served', 'Pansoti', 1200, 1, 1000, i % ${LINES_EACH}
        FROM n`,
      [OLD_ORDERS * LINES_EACH],
    );
    db.run(
      `${numbers} INSERT INTO outbox_command (id, kind, order_id, variables, occurred_at, state, updated_at)
        SELECT 'sent-' || i, 'addOrderItem', 'old-' || i, '{}', '2026-01-01T12:00:00.000Z', 'done', '2026-01-01T12:00:00.000Z'
        FROM n`,
      [OLD_ORDERS],
    );
  });
  return { db, cloud };
}

function contactOf({ id: customerId, firstName, lastName }: CatalogCustomer, index: number) {
  const id = `contact-${index}`;
  const phone = `+39333${String(index).padStart(7, '0')}`;
  const rest = { denomination: null, email: null, addressId: null, receivesInvoices: false };
  return { id, payload: { id, customerId, firstName, lastName, phone, ...rest } };
}
