import { expect, it, vi } from 'vitest';
import { isInKitchen } from '../../orders/on-sheet';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogPrinter } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { writeSetting } from '../../store/settings/settings';
import { rememberLineRenames } from '../../sync/cloud-ids/line-renames';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { setActiveTicketPrinter } from '../../sync/gestures/kitchen/ticket-printer';
import { linesOnWaitingSheets } from '../../sync/gestures/kitchen/waiting-sheets';
import { doUpdateItemQuantity } from '../../sync/gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../../sync/gestures/lines/remove-item';
import { doSetOrderItemModifiers } from '../../sync/gestures/modifiers/set-item-modifiers';
import { doCancelOrder } from '../../sync/gestures/order/order-life';
import { createPrintStack } from '../stack/print-stack';

const remove = (itemId: string) => (db: LocalDb) => doRemoveOrderItem(db, { orderId: 'order', itemId });

const OLIVES = { optionId: 'olives', productId: null, name: 'Olive', unitPriceCents: 100, vatRateBasisPoints: 1000 };
const changePizza = (printCorrection: boolean) => (db: LocalDb) => {
  const change = { itemId: 'pizza', modifiers: [OLIVES], note: 'senza sale' };
  doSetOrderItemModifiers(db, { ...change, printCorrection });
};

interface Wait {
  meanwhile: string;
  done: (db: LocalDb) => void;
  /** The printer has taken the sheet once, and never said what became of it. */
  mayBeOut?: boolean;
  out: string[];
}

it.each<Wait>([
  { meanwhile: 'nothing happened', done: () => {}, out: ['3 Pizza', '1 Soup'] },
  { meanwhile: 'a dish was taken off', done: remove('soup'), out: ['3 Pizza'] },
  { meanwhile: 'one of two lines of a dish was taken off', done: remove('one more'), out: ['2 Pizza', '1 Soup'] },
  {
    meanwhile: 'fewer are wanted of one dish, and more of another',
    done(db) {
      doUpdateItemQuantity(db, 'pizza', 1);
      doUpdateItemQuantity(db, 'soup', 4);
    },
    out: ['2 Pizza', '1 Soup'],
  },
  {
    meanwhile: 'the dishes moved to another order, which was paid',
    done(db) {
      addOrder(db, 'other', { status: 'closed' });
      db.run(`UPDATE work_order_item SET order_id = 'other'`);
      db.run(`DELETE FROM work_order WHERE id = 'order'`);
    },
    out: ['3 Pizza', '1 Soup'],
  },
  { meanwhile: 'the order was cancelled', done: (db) => doCancelOrder(db, 'order'), out: [] },
  {
    meanwhile: 'the order was cancelled, and put away by the office',
    done: (db) => void db.run(`DELETE FROM work_order`),
    out: [],
  },
  {
    meanwhile: 'one of two lines of a dish was changed',
    done: changePizza(false),
    out: ['1 Pizza', '2 Pizza', 'Olive', '* senza sale', '1 Soup'],
  },
  {
    meanwhile: 'a dish was corrected',
    done(db) {
      remove('one more')(db);
      changePizza(true)(db);
    },
    out: ['2 Pizza', 'Olive', '* senza sale', '1 Soup', 'CORREZIONE', '2 Pizza', 'Olive', '* senza sale'],
  },
  {
    meanwhile: 'a dish was corrected that the cooks may have read of',
    mayBeOut: true,
    done: changePizza(true),
    out: ['3 Pizza', '1 Soup', 'CORREZIONE', '2 Pizza', 'Olive', '* senza sale'],
  },
  {
    meanwhile: 'the cloud renamed a dish that was then taken off',
    done(db) {
      db.run(`UPDATE work_order_item SET id = 'soup there' WHERE id = 'soup'`);
      rememberLineRenames([{ from: 'soup', to: 'soup there' }]);
      remove('soup there')(db);
    },
    out: ['3 Pizza'],
  },
])('a sheet whose printer was off while $meanwhile says $out', async ({ done, mayBeOut = false, out }) => {
  vi.spyOn(log, 'info').mockReturnValue();
  const db = newTillDb();
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu' });
  const printer = { id: 'pass', name: 'pass', lineWidth: 48 } as CatalogPrinter;
  const route = { terminalId: 'till', printerId: 'pass', departmentId: 'kitchen', copies: 1 };
  replaceCatalog(db, 'printer', 'trattoria', [{ id: 'pass', payload: printer }], '');
  replaceCatalog(db, 'terminalPrinterDepartment', 'trattoria', [{ id: 'route', payload: route }], '');
  writeSetting(db, SETTING_KEYS.routingSyncedAt, '2026-03-01T12:00:00.000Z');
  addOrder(db, 'order');
  const cooked = { primaryDepartmentIds: ['kitchen'] };
  addItem(db, 'order', 'pizza', { ...cooked, name: 'Pizza', quantity: 2 });
  addItem(db, 'order', 'one more', { ...cooked, name: 'Pizza' });
  addItem(db, 'order', 'soup', { ...cooked, name: 'Soup', sortIndex: 1 });

  let isOn = false;
  let tryAgain = () => {};
  const paper: string[] = [];
  const stack = createPrintStack(db, 'trattoria', 'till', {
    sleep: () => new Promise((resolve) => void (tryAgain = () => resolve())),
    async send(_printer, sheet) {
      if (!isOn) return { ok: false, reason: mayBeOut ? 'sent_unconfirmed' : 'unreachable' };
      const lines = String.fromCharCode(...sheet).matchAll(/\d {2}\w+|(?<= {3})[*\w][*\w ]*|(?<= )CORREZIONE/g);
      paper.push(...Array.from(lines, ([line]) => line.replace('  ', ' ')));
      return { ok: true };
    },
  });
  setActiveTicketPrinter(stack.printTicket);
  doSubmitOrder(db, 'order');
  await vi.waitFor(() => expect(stack.queue.heldUp().size).toBe(1));
  expect(isInKitchen(db, 'order')).toBe(mayBeOut);
  done(db);

  isOn = true;
  await vi.waitFor(() => {
    tryAgain();
    expect(stack.queue.snapshot()).toMatchObject({ running: 0, pending: 0 });
  });
  expect(paper).toEqual(out);
  expect(linesOnWaitingSheets(db).size).toBe(0);
  stack.stop();
  setActiveTicketPrinter(null);
});
