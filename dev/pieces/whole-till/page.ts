// The till as it ships, with its database at hand: what another device or the office changes is there at the very instant
// that a finger comes down.
import '../../../src/platform/engine';
import '../../../src/app/entry';
import { hubService } from '../../../src/links/hub/hub';
import { createOrderFor } from '../../../src/orders/create-order-for';
import { readProducts } from '../../../src/store/catalogue/readers/products';
import type { LocalDb, SqlValue } from '../../../src/store/local-db';
import { addItem, addOrder } from '../../../src/store/orders/order-fixtures';
import { doAddOrderItem } from '../../../src/sync/gestures/lines/add-item';
import { goToPlace } from '../../../src/ui/navigation/go-to-place';
import { posNavigationRef } from '../../../src/ui/navigation/pos-navigation-ref';
import type { RouteName } from '../../../src/ui/routes/route-params';

const HERE = 'porto';
const deps = () => hubService.getHubDeps();

const host = {
  isReady: () => deps() !== null && posNavigationRef.isReady(),
  get db(): LocalDb {
    return deps()!.db;
  },
  goTo: (place: RouteName) => goToPlace(place),

  /** Guests have these dishes, and somebody looks at their order. Nobody else is there. */
  serve(tableId: string, ...dishes: string[]): string {
    const { db } = host;
    db.transaction(() => ['work_order', 'outbox_command'].forEach((table) => db.run(`DELETE FROM ${table}`)));
    const orderId = createOrderFor(db, { locationId: HERE, tableId, people: 2 });
    for (const name of dishes) {
      const { id: productId, priceCents } = readProducts(db, HERE).find((product) => product.name === name)!;
      const price = { unitPriceCents: priceCents!, vatRateBasisPoints: 1000 };
      doAddOrderItem(db, { orderId, productId, name, ...price, quantity: 1 });
    }
    posNavigationRef.navigate('Service', { screen: 'Register', params: { orderId } });
    return orderId;
  },

  /** Another device has added a dish to the one order. */
  addDish(name: string, unitPriceCents: number): void {
    const [order] = host.db.all<{ id: string }>('SELECT id FROM work_order');
    addItem(host.db, order!.id, name, { name, unitPriceCents, sortIndex: 99, primaryDepartmentIds: ['cucina'] });
  },

  /** Another device has seated guests. */
  seat: (tableId: string): void => void addOrder(host.db, `at ${tableId}`, { locationId: HERE, tableId }),

  /** Whatever else the till has heard of. */
  hear: (statement: string, ...values: SqlValue[]): number => host.db.run(statement, values),

  /** What somebody at this till has done, for the cloud to hear. */
  done: (): string[] =>
    host.db.all<{ kind: string }>('SELECT kind FROM outbox_command ORDER BY seq').map(({ kind }) => kind),
};
export type Host = typeof host;
Object.assign(globalThis, { host });
