import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { OrderStatus } from '../../../api/schema-enums';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import { openTillDb } from '../../../store/db/open-till';
import { addItem, addOrder } from '../../../store/orders/order-fixtures';
import { markPaidCentsAskedAt, readOrder } from '../../../store/orders/work-order';
import { readItem, upsertItem } from '../../../store/orders/work-order-item';
import { listedPayment, queuePayment, takePayment } from '../../../store/payments/payment-fixtures';
import { replaceServerOrderPayments, type ServerOrderPayment } from '../../../store/payments/server-payments';
import type { UserId } from '../../../store/permissions/ids';
import { queuedGestures, queuedKinds } from '../../../sync/gestures/gesture-fixtures';
import { NO_PRINTER_NOTICE, setActiveTicketPrinter } from '../../../sync/gestures/kitchen/ticket-printer';
import { queuedInLane } from '../../../sync/outbox/queue/outbox-queries';
import { checkoutOffReason } from '../../actions/checkout-off-reason';
import { registerActionsFeed } from '../actions-feed';
import { openRegister, option } from '../register-fixture';
import type { RegisterPage } from '../register-page';
import { closePaidOrder, invoiceScanned, openCheckout } from './checkout';
import { confirmCovers } from './covers';
import { openModifiers, saveModifiers } from './modifiers';
import { canSplitLine, splitLine, stepLine } from './order-lines';
import { pickProduct } from './pick-product';
import { callCourse, submitOrder } from './send-to-kitchen';
import { changeTable, chooseTable, seat } from './tables';

const manager = vi.hoisted(() => ({ says: (): Promise<string | null> => Promise.resolve(null) }));
vi.mock('../../../accounts/authorize/authorize', () => ({ authorize: () => manager.says() }));
beforeEach(() => {
  manager.says = () => Promise.resolve(null);
});

const type = (page: RegisterPage, mode: 'amount' | 'quantity', digits: string) => {
  page.changeKeypadMode(mode);
  const nothing = { glyph: null, displayText: null, canConfirm: true, block: null, offText: null, confirm: () => {} };
  page.keyed.set({ ...nothing, mode, digits });
};

it('adds what is tapped at the counter, two taps as two pieces', async () => {
  const { page, db, lines, happened } = openRegister();
  await pickProduct(page, 'gone');
  expect([happened, page.state.hasOrder]).toEqual([[], false]);
  await Promise.all([pickProduct(page, 'pizza'), pickProduct(page, 'pizza')]);
  expect(lines()).toEqual(['2 pizza 800']);
  type(page, 'quantity', '3');
  await pickProduct(page, 'pizza');
  expect(lines()).toEqual(['5 pizza 800']);
  expect(page.state.keypadMode).toBeNull();
  expect(queuedKinds(db, page.orderId)).toEqual(['createOrder', 'addOrderItem', 'updateOrderItem', 'updateOrderItem']);
});

it.each([
  { answer: 'nobody signs', signer: null, next: undefined, added: [] },
  { answer: 'a manager signs', signer: 'manager', next: undefined, added: ['1 pizza 500'] },
  { answer: 'a manager signs after an order was called in', signer: 'manager', next: 'other', added: [] },
])('sells at a typed price when $answer', async ({ signer, next, added }) => {
  const { page, db, lines } = openRegister();
  addOrder(db, 'other');
  type(page, 'amount', '500');
  manager.says = async () => {
    if (next) page.open(next);
    return signer;
  };
  await pickProduct(page, 'pizza');
  expect(lines()).toEqual(added);
  expect(page.state.hasOrder).toBe(added.length > 0 || next !== undefined);
});

it('sells a product without a price of its own at the one typed before', async () => {
  const { page, db, lines } = openRegister();
  type(page, 'amount', '2350');
  await pickProduct(page, 'fish');
  expect(lines()).toEqual(['1 fish 2350']);
  expect(queuedGestures(db, page.orderId)[1]).toMatchObject({ unitPriceCents: 2350 });
});

const dishInOrder = (facts: Parameters<typeof addItem>[3] = {}, order: Parameters<typeof addOrder>[2] = {}) => {
  const db = openTillDb(':memory:');
  addOrder(db, 'order', order);
  addItem(db, 'order', 'dish', { productId: 'pizza', unitPriceCents: 800, quantity: 2, ...facts });
  return openRegister('order', db);
};

it('steps what is stored, and not what was drawn', () => {
  const { page, lines } = dishInOrder();
  for (const _tap of 'abc') stepLine(page, 'dish', -1);
  expect(lines()).toEqual([]);
  expect(page.state.failure).toBeNull();
});

it('splits a piece off with the price that was changed by hand, and selects it', async () => {
  const { page, lines } = dishInOrder({ name: 'pizza', unitPriceCents: 600 });
  await splitLine(page, 'dish');
  expect(lines()).toEqual(['2 pizza 600']);
  manager.says = () => Promise.resolve('manager');
  await splitLine(page, 'dish');
  expect(lines()).toEqual(['1 pizza 600', '1 pizza 600']);
  expect(page.selection.get()).toHaveLength(1);
  expect(page.selection.get()).not.toEqual(['dish']);
});

it('offers no split at a price of its own once this till has taken money', () => {
  const { page, db } = dishInOrder({ unitPriceCents: 600 });
  const { items } = page.state.snapshot;
  expect(canSplitLine(page, items[0]!, items)).toBe(true);
  takePayment(db, 'payment', { amountCents: 100 });
  expect(canSplitLine(page, items[0]!, items)).toBe(false);
});

it('opens a dish with the modifiers it was charged for, unless it is paid', () => {
  const { page, db } = dishInOrder({ productId: 'steak' });
  const extra = { parentId: 'dish', productId: 'egg', name: 'uovo', unitPriceCents: 150 };
  addItem(db, 'order', 'eggs', { ...extra, quantity: 4 });
  openModifiers(page, 'dish');
  const egg = { optionId: 'with egg', name: 'uovo', unitPriceCents: 150 };
  expect(page.state.dialog).toMatchObject({ target: { current: [egg, egg] } });

  page.closeDialog();
  queuePayment(db, 'payment', { mode: 'items', items: [{ orderItemId: 'dish', quantity: 1 }] });
  openModifiers(page, 'dish');
  expect(page.state).toMatchObject({
    dialog: null,
    failure: 'Questa riga è già stata pagata: non si può più cambiare.',
  });
});

it('tells when the sheet that corrects a dish did not come out', async () => {
  const { page } = dishInOrder({ status: 'fired' });
  setActiveTicketPrinter(() => ({ status: 'no_printer', reason: NO_PRINTER_NOTICE }));
  onTestFinished(() => setActiveTicketPrinter(null));
  openModifiers(page, 'dish');
  const { dialog } = page.state;
  if (dialog?.kind !== 'modifiers') throw new Error('no question');
  await saveModifiers(page, dialog.target, { modifiers: [], note: 'senza sale', printCorrection: true });
  expect(page.state.failure).toBe(NO_PRINTER_NOTICE);
});

it('knows of a dish that another till sends while its modifiers are open', () => {
  const { page, db } = dishInOrder();
  openModifiers(page, 'dish');
  const { dialog } = page.state;
  if (dialog?.kind !== 'modifiers' || dialog.target.mode !== 'existing') throw new Error('no question');
  const { isInKitchen } = dialog.target;
  expect(isInKitchen()).toBe(false);
  upsertItem(db, { ...readItem(db, 'dish')!, status: 'fired' });
  expect(isInKitchen()).toBe(true);
});

it.each([
  { change: 'an option', made: { parentId: 'dish', productId: 'egg', name: 'uovo' } },
  { change: 'a note', made: { note: 'senza noci' } },
])('keeps $change that another till gives a dish while its modifiers are open', async ({ made }) => {
  const { page, db } = dishInOrder({ productId: 'steak' });
  openModifiers(page, 'dish');
  const { dialog } = page.state;
  if (dialog?.kind !== 'modifiers') throw new Error('no question');
  if ('note' in made) upsertItem(db, { ...readItem(db, 'dish')!, ...made });
  else addItem(db, 'order', 'egg', made);
  await saveModifiers(page, dialog.target, { modifiers: [], note: null, printCorrection: null });
  expect(page.state).toMatchObject({ dialog: null, failure: expect.stringMatching(/^Un’altra cassa/) });
  expect(queuedKinds(db, 'order')).toEqual([]);
});

it.each([
  { signer: null, left: ['1 steak 800', '1 egg 100'], signers: [] },
  { signer: 'manager', left: ['1 steak 800'], signers: ['manager'] },
])('lets guests pay less for a dish that was sent when $signer signs', async ({ signer, left, signers }) => {
  const { page, db, lines } = dishInOrder({ productId: 'steak', name: 'steak', status: 'fired', quantity: 1 });
  addItem(db, 'order', 'egg', { parentId: 'dish', productId: 'egg', name: 'egg', unitPriceCents: 100 });
  openModifiers(page, 'dish');
  const { dialog } = page.state;
  if (dialog?.kind !== 'modifiers') throw new Error('no question');
  manager.says = async () => signer;
  await saveModifiers(page, dialog.target, { modifiers: [], note: null, printCorrection: false });
  expect(lines()).toEqual(left);
  expect(queuedInLane(db, 'order').map(({ signerUserId }) => signerUserId)).toEqual(signers);
});

it('opens no dish whose modifiers it could not save again', () => {
  const { page, db } = dishInOrder({ productId: 'steak' });
  addItem(db, 'order', 'gone', { parentId: 'dish', productId: 'gone', name: 'Senza glutine' });
  openModifiers(page, 'dish');
  expect(page.state).toMatchObject({ dialog: null, failure: expect.stringMatching(/^Una variante .* a catalogo/) });
});

it('lets go of a line once another dish is tapped, its options are saved or the order is sent, and not while its pieces are counted', async () => {
  const { page } = openRegister();
  await pickProduct(page, 'pizza');
  const [pizza] = page.state.snapshot.items;
  page.selection.toggle([pizza!.id]);
  stepLine(page, pizza!.id, 1);
  expect(page.selection.get()).toEqual([pizza!.id]);
  openModifiers(page, pizza!.id);
  if (page.state.dialog?.kind !== 'modifiers') throw new Error('no question');
  await saveModifiers(page, page.state.dialog.target, { modifiers: [], note: 'senza aglio', printCorrection: null });
  expect(page.selection.get()).toEqual([]);
  page.selection.toggle([pizza!.id]);
  await pickProduct(page, 'steak');
  expect(page.selection.get()).toEqual([]);
  page.selection.toggle([pizza!.id]);
  submitOrder(page, { mode: 'print' });
  expect(page.selection.get()).toEqual([]);
});

it('asks for what a dish must have, and adds it with its note', async () => {
  const { page, lines } = openRegister();
  await pickProduct(page, 'steak');
  const { dialog } = page.state;
  if (dialog?.kind !== 'modifiers') throw new Error('no question');
  const { productId, ...rare } = { ...option('rare'), vatRateBasisPoints: 1000 };
  const chosen = {
    optionId: rare.id,
    productId: productId!,
    name: rare.name,
    unitPriceCents: 100,
    vatRateBasisPoints: 1000,
  };
  const save = () =>
    saveModifiers(page, dialog.target, { modifiers: [chosen], note: 'senza sale', printCorrection: null });
  await Promise.all([save(), save()]);
  expect(lines().sort()).toEqual(['1 rare 100', '1 steak 800']);
  expect(page.state.snapshot.items.find(({ parentId }) => parentId === null)?.note).toBe('senza sale');
});

describe('where guests pay a cover', () => {
  const atTable7 = { id: 'table-7', name: '7' };
  const openCounter = () => {
    const register = openRegister();
    const cover = { id: 'coperto', name: 'Coperto', priceCents: 200, vatRatePercent: 10 };
    replaceCatalog(register.db, 'cover', 'trattoria', [{ id: cover.id, payload: cover }], '');
    register.page.orderToFill();
    return register;
  };

  it('moves those of the counter to a table in the name of the manager who allowed it', async () => {
    const { page, db } = openCounter();
    await changeTable(page);
    expect(page.state.dialog).toBeNull();
    manager.says = () => Promise.resolve('manager');
    await changeTable(page);
    if (page.state.dialog?.kind !== 'table') throw new Error('no question');
    chooseTable(page, atTable7, page.state.dialog.move);
    expect(page.state.dialog).toMatchObject({ kind: 'seat' });
    for (const _tap of 'ab') seat(page, { tableId: atTable7.id, people: 3 }, { signer: 'manager' as UserId });
    expect(readOrder(db, page.orderId)).toMatchObject({ tableId: atTable7.id, people: 3 });
    expect(queuedInLane(db, page.orderId).map(({ kind, signerUserId }) => [kind, signerUserId])).toEqual([
      ['createOrder', null],
      ['moveOrderToTable', 'manager'],
      ['setOrderPeople', 'manager'],
    ]);
  });

  it('leaves those of the counter there when others sit down at their table while they are counted', () => {
    const { page, db } = openCounter();
    const move = { signer: null };
    chooseTable(page, atTable7, move);
    addOrder(db, 'others', { tableId: atTable7.id });
    seat(page, { tableId: atTable7.id, people: 3 }, move);
    expect(readOrder(db, page.orderId)).toMatchObject({ tableId: null, people: 0 });
    expect(page.state.failure).toContain('occupato');
  });
});

it.each([
  { asked: 4, wanted: 1, people: 4, refused: true },
  { asked: 4, wanted: 2, people: 2, refused: false },
  { asked: 4, wanted: 4, people: 4, refused: false },
  // Another till has seated two more since.
  { asked: 2, wanted: 2, people: 4, refused: false },
  { asked: 2, wanted: 3, people: 4, refused: true },
])('sets $wanted covers where $asked were shown, of 4 with 2 paid', ({ asked, wanted, people, refused }) => {
  const { page, db } = dishInOrder({ type: 'cover', quantity: 4 }, { people: 4 });
  queuePayment(db, 'payment', { mode: 'items', items: [{ orderItemId: 'dish', quantity: 2 }] });
  confirmCovers(page, asked, wanted);
  expect(readOrder(db, 'order')?.people).toBe(people);
  expect(readItem(db, 'dish')?.quantity).toBe(people);
  expect(page.state.failure !== null).toBe(refused);
});

it('leaves the table once its dishes are sent, and only then', () => {
  const { page, db, happened } = dishInOrder();
  db.run(`DELETE FROM catalog_entity WHERE id = 'order.write'`);
  expect(submitOrder(page, { mode: 'print' })).toBe(false);
  expect([happened, readItem(db, 'dish')?.status]).toEqual([[], 'new']);
  openRegister('order', db);
  expect(submitOrder(page, { mode: 'noprint' })).toBe(true);
  expect([happened, readItem(db, 'dish')?.status]).toEqual([['to floor'], 'fired']);
});

it('calls a course once it has dishes', () => {
  const { page, db, happened } = dishInOrder();
  addItem(db, 'order', 'seconds', { type: 'course', sortIndex: 1 });
  callCourse(page, 'seconds');
  expect([happened, readItem(db, 'seconds')?.coursePrintedAt]).toEqual([[], null]);
  expect(page.state.failure).toBe('Quel «segue» non ha righe da annunciare.');
  addItem(db, 'order', 'fish', { sortIndex: 2 });
  callCourse(page, 'seconds');
  expect(happened).toEqual(['to floor']);
  expect(readItem(db, 'seconds')?.coursePrintedAt).not.toBeNull();
});

it.each<{ order: string; reason: string | null; paidCents?: number; priceCents?: number; status?: OrderStatus }>([
  { order: 'nothing to pay', priceCents: 0, reason: 'questo ordine è a zero' },
  { order: 'everything paid', paidCents: 1600, reason: 'questo ordine è già stato incassato' },
  { order: 'been closed', status: 'closed', reason: 'questo ordine è chiuso' },
  { order: 'something to pay', paidCents: 600, reason: null },
])('opens one checkout unless the order has $order', ({ reason, paidCents = 0, priceCents = 800, status = 'open' }) => {
  const { page, db } = dishInOrder({ unitPriceCents: priceCents }, { status });
  if (paidCents > 0) takePayment(db, 'payment', { amountCents: paidCents });
  expect(checkoutOffReason(db, 'order', 2 * priceCents)).toBe(reason);
  expect(openCheckout(page, { quick: 'cash' })).toBe(reason === null);
  expect(openCheckout(page, { quick: 'cash' })).toBe(false);
});

it('asks for what is typed before it takes money, and keeps no sum for the next dish', () => {
  const { page } = dishInOrder();
  type(page, 'amount', '500');
  page.ask({ kind: 'subtotal' });
  expect(openCheckout(page, { quick: null })).toBe(false);
  expect([page.state.dialog, page.state.explained?.title]).toEqual([null, 'Prima di incassare']);
  page.keyed.set({ ...page.keyed.get()!, canConfirm: false });
  expect(openCheckout(page, { quick: 'cash' })).toBe(false);
  expect(openCheckout(page, { quick: null })).toBe(true);
  expect(page.state.keypadMode).toBeNull();
});

it('says on a device that takes no payments why a scanned customer gets no invoice', () => {
  const { page, db } = dishInOrder();
  db.run(`DELETE FROM catalog_entity WHERE id = 'payment.write'`);
  invoiceScanned(page, 'customer');
  expect(page.state).toMatchObject({ checkout: null, explained: { title: 'Fattura' } });
});

it.each([
  { canPay: true, buttons: ['card', 'cash', 'checkout'] },
  { canPay: false, buttons: [] },
])('offers to close a paid order to whoever takes payments: $canPay', ({ canPay, buttons }) => {
  const { page } = dishInOrder();
  const nothing = {
    railOffReason: undefined,
    checkoutOffReason: undefined,
    keypadMode: null,
    prebillMode: undefined,
    takesCoupons: false,
  };
  const order = { hasOrderNote: false, atTable: true, onDraft: false, coverOnSale: false, waitsToBeClosed: true };
  const { base } = registerActionsFeed(page, { ...nothing, ...order, canPay }, () => {});
  expect((['card', 'cash', 'checkout'] as const).filter((id) => base[id])).toEqual(buttons);
});

it('has the checkout say so before it closes an order that has nothing left to pay', () => {
  const { page, db } = dishInOrder();
  closePaidOrder(page, null);
  takePayment(db, 'payment', { amountCents: 1000 });
  closePaidOrder(page, null);
  expect(page.state.checkout).toBeNull();
  stepLine(page, 'dish', -1);
  closePaidOrder(page, null);
  expect([page.state.checkout?.orderId, readOrder(db, 'order')?.status]).toEqual(['order', 'open']);
});

it('counts what was typed once when two taps come in one turn', async () => {
  const { page, lines } = openRegister();
  type(page, 'quantity', '3');
  await Promise.all([pickProduct(page, 'pizza'), pickProduct(page, 'pizza')]);
  expect(lines()).toEqual(['4 pizza 800']);
});

it('changes no dish that was paid while its modifiers were open', async () => {
  const { page, db, lines } = dishInOrder({ name: 'steak', productId: 'steak' });
  openModifiers(page, 'dish');
  const { dialog } = page.state;
  queuePayment(db, 'payment', { mode: 'items', items: [{ orderItemId: 'dish', quantity: 1 }] });
  if (dialog?.kind === 'modifiers')
    await saveModifiers(page, dialog.target, {
      modifiers: [],
      note: 'ben cotta',
      printCorrection: null,
    });
  expect(page.state.failure).toBe('Questa riga è già stata pagata: non si può più cambiare.');
  expect([lines(), queuedKinds(db, 'order')]).toEqual([['2 steak 800'], ['recordPayment']]);
});

it('leaves every line as it is until it is known what another till was paid for', async () => {
  const { page, db, lines } = dishInOrder({ name: 'pizza' }, { paidCents: 800 });
  markPaidCentsAskedAt(db, 'order', '2026-03-01T21:00:00.000Z');
  const pay = (...payments: ServerOrderPayment[]) =>
    replaceServerOrderPayments(db, 'order', payments, '2026-03-01T21:00:01.000Z');
  stepLine(page, 'dish', -1);
  openModifiers(page, 'dish');
  expect(page.state).toMatchObject({ dialog: null, failure: expect.stringContaining('Un’altra cassa') });
  await pickProduct(page, 'pizza');
  expect(lines()).toEqual(['2 pizza 800', '1 pizza 800']);
  pay(listedPayment('elsewhere', { amountCents: 800 }));
  stepLine(page, 'dish', -1);
  expect(lines()).toEqual(['1 pizza 800', '1 pizza 800']);
});

it('refuses a number by which the bill would outgrow the cloud', async () => {
  const { page, lines } = dishInOrder({ name: 'pizza' });
  type(page, 'quantity', '999999999');
  await pickProduct(page, 'pizza');
  expect([lines(), page.state.failure]).toEqual([['2 pizza 800'], expect.stringContaining('il conto supera')]);
});

it('says so when nothing can be stored, and speaks of a closed order only when it is one', async () => {
  const full = (table: string) =>
    `CREATE TRIGGER full_disk BEFORE INSERT ON ${table} BEGIN SELECT RAISE(ABORT, 'disk full'); END`;
  const counter = openRegister();
  counter.db.exec(full('work_order'));
  await pickProduct(counter.page, 'pizza');
  expect(counter.page.state.failure).toBe('Non è stato possibile aprire un ordine al banco: riprova.');

  const { page, db } = dishInOrder();
  db.exec(full('outbox_command'));
  await pickProduct(page, 'pizza');
  expect(page.state.failure).toBe('Non è stato possibile aggiungere il prodotto: riprova.');
  db.run(`UPDATE work_order SET status = 'closed'`);
  await pickProduct(page, 'pizza');
  expect(page.state.failure).toBe("Non è stato possibile aggiungere il prodotto: l'ordine non accetta più modifiche.");
});
