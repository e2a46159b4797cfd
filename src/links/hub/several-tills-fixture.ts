/*
 * Runs a whole till inside the test process: an own database, a link into the simulated world, and
 * the sync engine, hub service and printing on top of both. Session choice and catalogue are
 * written to the database before the first start, because printing and hub service come up on what
 * it holds. Link and database outlive kill() and start(), so a restarted till finds its old ledger
 * again. serveTable() makes a sale through the same gestures and checkout service as the app, then
 * kicks the engine.
 */
import { linkedTill } from '../../../dev/cloud/mqtt/linked-till';
import type { World } from '../../../dev/world';
import { createCheckoutServices } from '../../checkout/services/checkout-services';
import { newId } from '../../platform/random/new-id';
import { PRINT_LEDGER_MARKS } from '../../print/ledger/upload-answers';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { syncTerminalRouting } from '../../store/catalogue/syncs/sync-terminal-routing';
import { openTillDb } from '../../store/db/open-till';
import { noteTakeOver, writeSessionChoice } from '../../store/settings/session-choice';
import { createSyncEngine } from '../../sync/engine/sync-engine';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { doAddOrderItem } from '../../sync/gestures/lines/add-item';
import { doCreateOrder } from '../../sync/gestures/order/order-life';
import { startTillPrinting } from './boot/start-till-printing';
import { createHubService } from './service/hub-service';

const LOCATION = 'porto';
const USER = 'marta';
/**
 * Tests divide a receipt's total by this to learn which table it belongs to, so a table must hold
 * nothing but pizzas at this price.
 */
export const PIZZA_CENTS = 750;

/**
 * A till of the osteria by the port, with its own file and its own link. As many as you like run in one process. A tablet that
 * becomes another till brings its file along.
 */
export async function openLinkedTill(
  world: World,
  terminalId: string,
  deviceId = `${terminalId} device`,
  db = openTillDb(':memory:'),
) {
  const link = linkedTill(world, USER, deviceId);
  const { executor, manager } = link;
  const till = { locationId: LOCATION, terminalId };
  writeSessionChoice(db, { ...till, menuId: 'menu' });
  noteTakeOver(db, new Date().toISOString());

  async function readCatalogue(): Promise<void> {
    await syncCatalog(executor, db, LOCATION);
    await syncTerminalRouting(executor, db, LOCATION, terminalId);
  }
  await readCatalogue();

  // Builds a fresh engine, hub service and printing over the same database and link. Nothing here
  // waits for the connection: manager.start() is left running, so callers have to poll until the
  // till is subscribed.
  function start() {
    const engine = createSyncEngine(
      { execute: executor.execute, activeUserId: () => USER, printLedger: PRINT_LEDGER_MARKS },
      db,
    );
    engine.noteServerReached(true);
    engine.start();
    const hubService = createHubService(link);
    const { publish } = link.service;
    const printing = startTillPrinting({ db, engine, ...till, executor, hubService, publish });
    void manager.start({ ...till, userId: USER });
    return { engine, hubService, printing };
  }
  let app = start();

  /** The app ends; the hub doesn't say good-bye. */
  function kill(): void {
    link.service.disconnect();
    app.printing.stop();
    app.engine.stop();
    void manager.stop();
  }

  return {
    ...link,
    db,
    readCatalogue,
    kill,
    // These read app at each call, because start() replaces it. A stack or hub service kept from
    // before a restart belongs to the app that ended.
    hub: () => app.hubService,
    stack: () => app.printing.stack,
    app: () => app,
    // Call kill() first: only the latest app is remembered, so an earlier one that still runs
    // could no longer be stopped.
    start: () => void (app = start()),

    /** A table that eats pizzas and pays them. The kitchen's sheet and the receipt are for the hub. */
    serveTable(quantity: number): string {
      const orderId = doCreateOrder(db, { locationId: LOCATION, tableId: null, channel: 'dine_in', people: 0 });
      const dish = { productId: 'margherita', name: 'Margherita', vatRateBasisPoints: 1000, quantity };
      doAddOrderItem(db, { orderId, ...dish, unitPriceCents: PIZZA_CENTS });
      doSubmitOrder(db, orderId);
      const { emitReceipt, copyRoute, printCopy } = app.printing.stack;
      // The printing routes are those of the running app; the hub counts as never silent.
      const printing = { emitReceipt, copyRoute, printCopy, noteSkippedPreBill() {}, isHubSilent: () => false };
      const services = createCheckoutServices({ db, locationId: LOCATION, online: true, printing });
      // The payment's id is also its idempotency key, and is returned because ledger and cloud
      // print jobs are looked up by it.
      const id = newId();
      const payment = { id, idempotencyKey: id, orderId, locationId: LOCATION, terminalId, method: 'cash' } as const;
      // The payment covers the whole order: 3 pizzas make 3 × 750 = 2250 cents.
      services.recordPayment({
        input: { ...payment, mode: 'full', emissionType: 'receipt' },
        amountCents: quantity * PIZZA_CENTS,
        document: 'receipt',
        card: null,
        copy: false,
      });
      app.engine.kick();
      return id;
    },
  };
}

export type LinkedTill = Awaited<ReturnType<typeof openLinkedTill>>;
