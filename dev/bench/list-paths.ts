import { readChannelOrders } from '../../src/orders/takeaway/read-channel-orders';
import { readProducts } from '../../src/store/catalogue/readers/products';
import { customerListViewWithContacts } from '../../src/store/customers/search/contact-search';
import type { LocalDb } from '../../src/store/local-db';
import { doAddOrderItem } from '../../src/sync/gestures/lines/add-item';
import { doCreateOrder } from '../../src/sync/gestures/order/order-life';
import { afterAWrite, type HotPath } from './compare';
import { LOCATION } from './large-till';

const EVENING = 40;
const DISHES = 5;

/** Pages that are read again after every order. */
export function listPaths(db: LocalDb): HotPath[] {
  const written = afterAWrite(db);
  const dishes = readProducts(db, LOCATION).slice(0, DISHES);
  for (let order = 0; order < EVENING; order += 1) {
    const orderId = doCreateOrder(db, { locationId: LOCATION, tableId: null, channel: 'takeaway', people: 0 });
    for (const { id: productId, name } of dishes) {
      doAddOrderItem(db, { orderId, productId, name, unitPriceCents: 1200, vatRateBasisPoints: 1000, quantity: 1 });
    }
  }
  db.run(`UPDATE outbox_command SET state = 'done' WHERE state = 'pending'`);

  const searched = (kind: string, field: string) =>
    db.all(
      `SELECT payload FROM catalog_entity
        WHERE kind = ? AND location_id = ? AND payload ->> ? LIKE '%fontana 19%' ORDER BY id LIMIT 61`,
      [kind, LOCATION, field],
    );
  return [
    {
      name: `leggere ${EVENING} asporti`,
      path: () => readChannelOrders(written, LOCATION, 'takeaway'),
      bare: () => {
        const orders = db.all<{ id: string }>(
          `SELECT * FROM work_order WHERE location_id = ? AND status = 'open' AND channel = 'takeaway'`,
          [LOCATION],
        );
        for (const { id } of orders) {
          db.all('SELECT * FROM work_order_item WHERE order_id = ? ORDER BY sort_index, id', [id]);
        }
      },
    },
    {
      name: 'cercare un cliente, anche per i suoi contatti',
      runs: 50,
      path: () => customerListViewWithContacts(written, LOCATION, 'fontana 19'),
      bare: () => [searched('customer', 'lastName'), searched('contact', 'lastName')],
    },
  ];
}
