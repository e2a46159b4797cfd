import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteMoneyInHand } from '../../checkout/money-in-hand';
import { PAID_HOLD_MS } from '../../domain/guest-display/display-events';
import type { KeypadMode } from '../../domain/register/keypad';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { addItem, addOrder } from '../../store/orders/order-fixtures';
import { upsertOrder, readOrder } from '../../store/orders/work-order';
import { removeItem } from '../../store/orders/work-order-item';
import { takePayment } from '../../store/payments/payment-fixtures';
import { adoptServerOrderId } from '../../sync/cloud-ids/order-id-adoption';
import { UNSEEN_MS } from '../../ui/kit/own-tap';
import { KeypadModel } from '../keypad/keypad-model';
import { layoutTraits } from '../layouts/configured/layout-traits';
import { openCheckout } from './gestures/checkout';
import { pickProduct } from './gestures/pick-product';
import { openRegister } from './register-fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const dbWithOrder = (facts: Parameters<typeof addOrder>[2] = {}) => {
  const db = openTillDb(':memory:');
  addOrder(db, 'order', facts);
  addItem(db, 'order', 'dish', { unitPriceCents: 1000 });
  return db;
};

it.each([
  { ends: 'closed', paid: true, tableId: 'table-4', tells: ['paid', 'to floor'] },
  { ends: 'closed', paid: false, tableId: 'table-4', tells: ['to floor'] },
  { ends: 'canceled', paid: true, tableId: 'table-4', tells: ['to floor'] },
  { ends: 'closed', paid: true, tableId: null, channel: 'takeaway', tells: ['paid', 'to takeaway'] },
  { ends: 'closed', paid: true, tableId: null, tells: ['paid', 'next order'] },
  { ends: 'discarded', paid: false, tableId: null, tells: ['next order'] },
] as const)('leaves an order that ends as $ends elsewhere, paid: $paid', ({ ends, paid, tells, ...place }) => {
  const { page, db, happened } = openRegister('order', dbWithOrder(place));
  page.comeToFront();
  if (paid) takePayment(db, 'payment');
  upsertOrder(db, { ...readOrder(db, 'order')!, status: ends });
  vi.runOnlyPendingTimers();
  expect(happened).toEqual(tells);
});

it('moves the operator only while they look at the register, and then at once', () => {
  const { page, db, happened } = openRegister('order', dbWithOrder());
  page.comeToFront()();
  upsertOrder(db, { ...readOrder(db, 'order')!, status: 'closed' });
  page.refresh();
  expect(happened).toEqual(['registerLeft']);
  page.comeToFront();
  expect(happened).toEqual(['registerLeft', 'to floor']);
});

it('moves nothing under the hands that fill an order, and arranges the next one anew', async () => {
  const { page, db } = openRegister();
  const send = (size: string) => {
    const children = [
      { type: 'menu', x: 0, y: 0, w: 6, h: 12 },
      { type: 'lines', x: 6, y: 0, w: 6, h: 12 },
    ];
    const json = JSON.stringify({ version: 2, root: { children }, appearance: { textSize: { general: size } } });
    replaceCatalog(db, 'registerLayout', 'trattoria', [{ id: 'location', payload: { json } }], '');
    return page.takeNewLayout();
  };
  const shownSize = () => page.state.ownLayout?.appearance?.textSize?.general;
  expect([send('L'), shownSize(), send('L')]).toEqual(['applied', 'L', 'unchanged']);
  await pickProduct(page, 'pizza');
  expect([send('XL'), shownSize()]).toEqual(['deferred', 'L']);
  addOrder(db, 'next');
  page.open('next');
  expect(shownSize()).toBe('XL');
});

it('stays on an order paid elsewhere for as long as its checkout is open', () => {
  const { page, db, happened } = openRegister('order', dbWithOrder());
  page.comeToFront();
  openCheckout(page, { quick: null });
  upsertOrder(db, { ...readOrder(db, 'order')!, status: 'closed' });
  page.refresh();
  expect([page.state.checkout, happened]).toEqual([expect.anything(), []]);
  page.closeCheckout();
  expect(happened).toEqual(['to floor']);
});

it('shows what the counter was paid until the next order begins', async () => {
  const { page, db } = openRegister('order', dbWithOrder({ tableId: null }));
  page.comeToFront();
  const pay = () => {
    takePayment(db, page.orderId, { orderId: page.orderId, amountCents: 1000 });
    upsertOrder(db, { ...readOrder(db, page.orderId)!, status: 'closed' });
    page.changed();
  };
  pay();
  expect(page.state).toMatchObject({ heldPaidCents: 1000, hasOrder: false });
  await pickProduct(page, 'pizza');
  expect(page.state).toMatchObject({ heldPaidCents: null, hasOrder: true });
  pay();
  expect(page.state.heldPaidCents).toBe(800);
  vi.advanceTimersByTime(PAID_HOLD_MS);
  expect(page.state.heldPaidCents).toBeNull();
});

it('begins a new bill for whoever comes from another page, and loses no dish tapped right behind a payment', async () => {
  const { page, db, happened, lines } = openRegister();
  const leave = page.comeToFront();
  await pickProduct(page, 'pizza');
  page.open(null);
  expect(lines()).toEqual(['1 pizza 800']);
  leave();
  // Another till takes the money meanwhile.
  takePayment(db, 'payment', { orderId: page.orderId, amountCents: 800 });
  upsertOrder(db, { ...readOrder(db, page.orderId)!, status: 'closed' });
  page.open(null);
  page.comeToFront();
  expect(page.state).toMatchObject({ hasOrder: false, heldPaidCents: null });
  expect(happened).not.toContain('paid');
});

it('thanks the guests once, as soon as they have paid', () => {
  const { page, db, happened } = openRegister('order', dbWithOrder());
  page.comeToFront();
  openCheckout(page, { quick: null });
  takePayment(db, 'payment', { amountCents: 1000 });
  page.refresh();
  expect(happened).toEqual(['paid']);
  upsertOrder(db, { ...readOrder(db, 'order')!, status: 'closed' });
  page.refresh();
  page.closeCheckout();
  expect(happened).toEqual(['paid', 'to floor']);
});

it('follows an order that the cloud renames, and keeps what the operator is doing with it', () => {
  const { page, db } = openRegister('order', dbWithOrder());
  page.showInfo();
  db.transaction(() => adoptServerOrderId(db, 'order', 'renamed'));
  expect(page.orderId).toBe('renamed');
  page.refresh();
  expect(page.state).toMatchObject({ snapshot: { orderId: 'renamed' }, dialog: { kind: 'info' } });
});

it('asks no more about a course that was taken off elsewhere', () => {
  const { page, db } = openRegister('order', dbWithOrder());
  addItem(db, 'order', 'seconds', { type: 'course' });
  page.ask({ kind: 'courseActions', entryKey: 'type:', markers: ['seconds'] });
  page.refresh();
  expect(page.state.dialog).not.toBeNull();
  removeItem(db, 'seconds');
  page.refresh();
  expect(page.state.dialog).toBeNull();
  expect(page.state.failure).toContain('tolto');
});

it.each([
  { next: 'other', cardState: null, checkout: null },
  { next: 'other', cardState: 'sent', checkout: { orderId: 'order' } },
  { next: 'other', cardState: null, isCashInHand: true, checkout: { orderId: 'order' } },
  { next: null, cardState: null, checkout: { orderId: 'order' } },
])('takes nothing over to the next order $next but money on its way: $checkout', ({ next, checkout, ...money }) => {
  const { cardState, isCashInHand = false } = money;
  const db = dbWithOrder();
  addOrder(db, 'other');
  const { page } = openRegister('order', db);
  openCheckout(page, { quick: 'card' });
  page.showInfo();
  page.selection.toggle(['dish']);
  page.changeKeypadMode('amount');
  page.blocked('Riprova.');
  page.explain('', '');
  if (cardState) {
    const columns = 'id, pos_id, kind, order_id, amount_cents, started_at, updated_at, state';
    db.run(`INSERT INTO card_tx (${columns}) VALUES ('tx', 'pos', 'payment', 'order', 1000, '', '', ?)`, [cardState]);
  }
  const holder = {};
  noteMoneyInHand(holder, isCashInHand, 'order');
  page.open(next);
  noteMoneyInHand(holder, false);
  const nothing = { dialog: null, explained: null, failure: null, keypadMode: null };
  expect(page.state).toMatchObject({ ...nothing, checkout });
  expect(page.selection.get()).toEqual([]);
});

it('takes no money for a bill that has changed under the finger', () => {
  const { page, db } = openRegister('order', dbWithOrder());
  page.comeToFront();
  addItem(db, 'order', 'champagne', { unitPriceCents: 5400 });
  vi.advanceTimersByTime(1);
  expect(openCheckout(page, { quick: 'cash' })).toBe(false);
  vi.advanceTimersByTime(UNSEEN_MS);
  expect(openCheckout(page, { quick: 'cash' })).toBe(true);
});

it('goes on with what was typed when the device is turned', () => {
  const { page, db } = openRegister('order', dbWithOrder());
  const draw = (mode: KeypadMode | null) => {
    const { selection, keyed, approve } = page;
    const does = { onClear: () => {}, onModeChange: () => {}, onSelectionConsumed: () => {}, onChanged: () => {} };
    const facts = { db, orderId: 'order', selection, approve, mode, typed: keyed.get(), disabled: false };
    return new KeypadModel({ ...facts, ...does, onConfirmStateChange: keyed.set }, () => {});
  };
  page.typeIn('quantity');
  draw('quantity').type('7');
  page.drawnWith(layoutTraits(null, false));
  draw(page.state.keypadMode).type('5');
  expect([page.state.tab, page.canType(), page.keyed.get()?.digits]).toEqual(['keypad', true, '75']);
});

it('keeps the order in sight while the disk is busy', async () => {
  const disk = new FailingDisk();
  const db = openTillDb(':memory:', undefined, disk.open);
  addOrder(db, 'order');
  const { page } = openRegister('order', db);
  addItem(db, 'order', 'dish');
  disk.failNext(2);
  page.refresh();
  expect(page.state.snapshot).toMatchObject({ readError: null, items: [] });
  await vi.advanceTimersByTimeAsync(100);
  expect(page.state.snapshot.items).toHaveLength(1);
});
