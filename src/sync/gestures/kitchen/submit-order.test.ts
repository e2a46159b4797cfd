import { afterEach, beforeEach, expect, it } from 'vitest';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItem, readItems } from '../../../store/orders/work-order-item';
import { writeSessionChoice } from '../../../store/settings/session-choice';
import { setServerOnlineReader } from '../../outbox/server-online';
import { markCommandPrinted } from '../../outbox/printed-commands';
import { setLinkState } from '../../link-state';
import { forwarded, queuedGestures, queuedKinds } from '../gesture-fixtures';
import { leaveOnlineOrdersTo, readSheet, startPrinting } from './kitchen-fixtures';
import type { OrderTicketPayload } from './order-ticket';
import { doSubmitOrder, type SubmitOptions } from './submit-order';
import { setActiveTicketPrinter, type TicketPrintResult } from './ticket-printer';

let db: LocalDb;
let printed: OrderTicketPayload[];
beforeEach(() => {
  db = newTillDb();
  printed = startPrinting(db);
  addOrder(db, 'order');
  addItem(db, 'order', 'covers', { type: 'cover', name: 'Coperto', quantity: 2 });
  addItem(db, 'order', 'pizza', { name: 'Pizza', quantity: 2, sortIndex: 1 });
  addItem(db, 'order', 'olives', { name: 'Olive', parentId: 'pizza', quantity: 2 });
  addItem(db, 'order', 'water', { name: 'Acqua', sortIndex: 2 });
});
afterEach(() => {
  setActiveTicketPrinter(null);
  setServerOnlineReader(() => true);
  setLinkState('server');
});

const idsOf = (status: string) =>
  readItems(db, 'order')
    .filter((line) => line.status === status)
    .map((line) => line.id);

it('sends the kitchen each new line once', () => {
  expect(doSubmitOrder(db, 'order')).toEqual({ sheets: 1, notice: null });
  expect(idsOf('new')).toEqual([]);
  expect(printed.map(readSheet)).toEqual([['2 Coperto', '2 Pizza + Olive', '1 Acqua']]);
  doSubmitOrder(db, 'order', { mode: 'print' });
  expect(printed).toHaveLength(1);
  expect(queuedGestures(db, 'order')).toEqual([
    {
      kind: 'submitOrder',
      orderId: 'order',
      locationId: 'trattoria',
      itemIds: ['covers', 'pizza', 'water'],
      printedByTerminal: true,
    },
    { kind: 'submitOrder', orderId: 'order', locationId: 'trattoria', printMode: 'print', itemIds: [] },
  ]);
});

it('has a dish cooked where the office has put it since it was rung up, and one that left the menu where it was', () => {
  const link = { id: 'l', productId: 'pizza', departmentId: 'oven', role: 'primary' } as const;
  replaceCatalog(db, 'productDepartment', 'trattoria', [{ id: 'l', payload: link }], '');
  addItem(db, 'order', 'pizza', { name: 'Pizza', productId: 'pizza', primaryDepartmentIds: ['gone'], sortIndex: 1 });
  addItem(db, 'order', 'water', { name: 'Acqua', productId: 'water', primaryDepartmentIds: ['bar'], sortIndex: 2 });
  doSubmitOrder(db, 'order');
  const cooks = printed[0]!.items.map(({ name, primaryDepartmentIds }) => [name, ...primaryDepartmentIds]);
  expect(cooks).toEqual(
    expect.arrayContaining([
      ['Pizza', 'oven'],
      ['Acqua', 'bar'],
    ]),
  );
  expect(readItem(db, 'pizza')?.primaryDepartmentIds).toEqual(['oven']);
});

it.each<{ mode: SubmitOptions['mode']; notice: string | null }>([
  { mode: 'print', notice: '3 piatti battuti a mano non sono su nessuna comanda: dillo tu in cucina.' },
  { mode: 'noprint', notice: null },
])('says how many dishes are on no sheet when it sends with $mode', ({ mode, notice }) => {
  addItem(db, 'order', 'cake', { type: 'free', name: 'Torta degli ospiti', quantity: 3, primaryDepartmentIds: [] });
  expect(doSubmitOrder(db, 'order', { mode }).notice).toBe(notice);
  expect(doSubmitOrder(db, 'order', { mode }).notice).toBeNull();
});

it.each<{ options: SubmitOptions; sheets: string[] }>([
  { options: { mode: 'noprint' }, sheets: [] },
  { options: { mode: 'reprint', singleSheet: false }, sheets: ['reprint: 2 Coperto, 2 Pizza + Olive', 'new: 1 Acqua'] },
  { options: { mode: 'reprint', singleSheet: true }, sheets: ['reprint: 2 Coperto, 2 Pizza + Olive, 1 Acqua'] },
])('prints the sheets of $options', ({ options, sheets }) => {
  addItem(db, 'order', 'water', { status: 'deleted' });
  doSubmitOrder(db, 'order', { mode: 'noprint' });
  addItem(db, 'order', 'water', { name: 'Acqua', sortIndex: 2 });
  expect(doSubmitOrder(db, 'order', options).sheets).toBe(sheets.length);
  expect(printed.map((sheet) => `${sheet.kind ?? 'new'}: ${readSheet(sheet).join(', ')}`)).toEqual(sheets);
  expect(idsOf('new')).toEqual([]);
});

it('wants to know where new lines go in a reprint, but not about covers that nobody sits at', () => {
  expect(() => doSubmitOrder(db, 'order', { mode: 'reprint' })).toThrow(
    'Reprint of order order has new lines and no single-sheet answer',
  );
  expect(queuedKinds(db, 'order')).toEqual([]);
  doSubmitOrder(db, 'order', { mode: 'noprint' });
  addItem(db, 'order', 'covers', { type: 'cover', quantity: 0 });
  doSubmitOrder(db, 'order', { mode: 'reprint' });
  expect(printed.map(readSheet)).toEqual([['2 Pizza + Olive', '1 Acqua']]);
});

it('sends only the dishes that a handheld knew of, and the covers', () => {
  doSubmitOrder(db, 'order', undefined, forwarded({ itemIds: ['pizza', 'its own cover line'] }));
  expect(idsOf('new')).toEqual(['water']);
  expect(printed.map(readSheet)).toEqual([['2 Coperto', '2 Pizza + Olive']]);
});

it('prints nothing for a handheld that has its sheet already', () => {
  markCommandPrinted(db, 'handheld-command', '2026-03-01T19:30:00.000Z', 'server');
  expect(doSubmitOrder(db, 'order', undefined, forwarded({}))).toEqual({ sheets: 0, notice: null });
  expect(idsOf('new')).toEqual([]);
});

it('leaves the sheets of online orders to the hub, and says when it has to wait for them', () => {
  leaveOnlineOrdersTo(db, 'bar till');
  addOrder(db, 'order', { origin: 'online' });
  expect(doSubmitOrder(db, 'order', { mode: 'reprint', singleSheet: true })).toEqual({ sheets: 0, notice: null });
  setServerOnlineReader(() => false);
  expect(doSubmitOrder(db, 'order', { mode: 'reprint' }).notice).toBe(
    'La comanda uscirà dall’hub quando torna la connessione.',
  );
  leaveOnlineOrdersTo(db, 'till');
  expect(doSubmitOrder(db, 'order', { mode: 'reprint' })).toEqual({ sheets: 1, notice: null });
});

it('never prints on a handheld, and tells the waiter when nobody else can', () => {
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu', mode: 'handheld' });
  setLinkState('none');
  expect(doSubmitOrder(db, 'order')).toEqual({
    sheets: 0,
    notice: 'Il palmare non riesce a comunicare con la cassa, stampa non riuscita',
  });
  expect(queuedGestures(db, 'order')[0]).not.toHaveProperty('printedByTerminal');
});

it.each<{ outcome: TicketPrintResult; notice: string | null; sheets: number }>([
  { outcome: { status: 'already_known' }, notice: null, sheets: 1 },
  {
    outcome: { status: 'no_printer', reason: '' },
    sheets: 1,
    notice:
      'Nessuna stampante è instradata su questa cassa: le righe sono andate in cucina, ma non è uscito nessun foglio.',
  },
  { outcome: { status: 'skipped', reason: 'disco pieno' }, notice: 'Il foglio non è uscito: disco pieno.', sheets: 0 },
])('sends the dishes whatever the printer says: $outcome.status', ({ outcome, notice, sheets }) => {
  setActiveTicketPrinter(() => outcome);
  expect(doSubmitOrder(db, 'order')).toEqual({ sheets, notice });
  expect(idsOf('new')).toEqual([]);
  expect('printedByTerminal' in queuedGestures(db, 'order')[0]!).toBe(sheets > 0);
});
