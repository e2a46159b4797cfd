import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { orderTotals } from '../../store/orders/order-totals';
import { attachServerContactRecorder } from '../../store/server-clock';
import { doCancelOrder } from '../../sync/gestures/order/order-life';
import { rowDetails, searchRows } from './order-rows';
import { OrdersPage } from './orders-page';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const ago = (ms: number) => new Date(Date.now() - ms).toISOString();
const OFFLINE = {
  execute: async () => {
    throw new TypeError('Network request failed');
  },
};

function openPage() {
  const db = newTillDb();
  const page = new OrdersPage(db, { kick() {}, noteServerReached() {} }, OFFLINE, 'trattoria');
  const shown = () => page.state.get().rows.map(({ id }) => id);
  return { db, page, shown };
}

it('lists each order with its number, its place and what it comes to', () => {
  const { db, page } = openPage();
  addOrder(db, 'table', { tableId: 'gone', displayNumber: '12', paidCents: 100, createdAt: ago(2 * HOUR) });
  addItem(db, 'table', 'dish', { quantity: 2 });
  addItem(db, 'table', 'choice', { parentId: 'dish', unitPriceCents: 100, quantity: 2 });
  addItem(db, 'table', 'taken back', { status: 'deleted' });
  addItem(db, 'table', 'its choice', { parentId: 'taken back', unitPriceCents: 5000, status: 'fired' });
  addItem(db, 'table', 'discount', { type: 'discount', unitPriceCents: -300 });
  addOrder(db, 'counter', { tableId: null, createdAt: ago(0) });
  addItem(db, 'counter', 'coffee', { status: 'fired', unitPriceCents: 120 });
  addItem(db, 'counter', 'nobody', { type: 'cover', quantity: 0 });
  addOrder(db, 'delivery', { tableId: null, channel: 'delivery', customerName: 'Elena', createdAt: ago(3 * HOUR) });
  page.showTab('open');

  const { rows, readAt } = page.state.get();
  expect(rows).toMatchObject([
    { id: 'counter', title: 'Banco', badges: [], totalCents: 120 },
    { id: 'table', title: 'Sala', badges: [{ label: 'Al conto' }, { label: 'Da inviare' }] },
    { id: 'delivery', title: 'Domicilio · Elena' },
  ]);
  expect(rows[1]!.totalCents).toBe(orderTotals(db, 'table').totalCents);
  expect(rows.map((row) => rowDetails(row, readAt))).toEqual([
    'in attesa di numero · Banco · adesso',
    '#12 · Sala · 2 coperti · da 2 ore',
    'in attesa di numero · Domicilio · da 3 ore',
  ]);
  expect(searchRows(rows, ' #12 ')).toEqual([rows[1]]);
});

it('leaves out what the till is about to forget, unless something of it is still to be sent', () => {
  const { db, page, shown } = openPage();
  addOrder(db, 'unsent');
  doCancelOrder(db, 'unsent');
  db.run('UPDATE work_order SET local_updated_at = ?', [ago(8 * DAY)]);
  const canceled = { status: 'canceled', localUpdatedAt: ago(8 * DAY) } as const;
  addOrder(db, 'forgotten', canceled);
  addOrder(db, 'recent', { ...canceled, localUpdatedAt: ago(6 * DAY), createdAt: ago(7 * DAY) });
  vi.spyOn(log, 'warn').mockReturnValue();
  page.showTab('canceled');
  expect(shown().toSorted()).toEqual(['recent', 'unsent']);
  expect(page.state.get().counts).toEqual({ open: 0, closed: 0, canceled: 2 });

  // Until the cloud has told the time, nobody knows how old anything is.
  const detach = attachServerContactRecorder(db);
  page.showTab('canceled');
  expect(shown()).toContain('forgotten');
  detach();
});

it('shows an order that comes in while somebody looks', async () => {
  const { db, page, shown } = openPage();
  const leave = page.comeToFront();
  addOrder(db, 'online', { tableId: null });
  await vi.waitFor(() => expect(shown()).toEqual(['online']));
  leave();
});
