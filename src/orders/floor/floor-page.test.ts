import { expect, it, vi } from 'vitest';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogFloor, CatalogRecords, CatalogTable } from '../../store/catalogue/records';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOpenOrders } from '../../store/orders/work-order';
import { FloorPage } from './floor-page';
import { activeTab, floorTabs, NO_FLOOR_ID, planShapes } from './plan/floor-plan';
import { openTableRows } from './open-table-rows';

const LONG_AGO = [{ daysOfWeek: [], timeRange: null, dateRange: { from: '2020-01-01', to: '2020-01-02' } }];

const table = (id: string, facts: Partial<CatalogTable> = {}): CatalogTable => ({
  id,
  name: id.toUpperCase(),
  sortOrder: 0,
  floorId: 'hall',
  kind: 'physical',
  activeOrderId: null,
  x: null,
  y: null,
  width: null,
  height: null,
  rotation: null,
  shape: null,
  schedule: null,
  ...facts,
});

const half = { kind: 'split_leaf', splitParent: { id: 't9', name: 'T9', x: 5, y: 5, width: 90, height: 90 } } as const;

/** A hall, and a garden that is closed. Somebody sits at the bar, which stands on no floor. */
function openFloor({ permissions = ['order.write'], coverCents = null as number | null } = {}) {
  const db = newTillDb();
  const store = <Kind extends 'floor' | 'table' | 'permission' | 'cover'>(
    kind: Kind,
    records: (CatalogRecords[Kind] & { id?: string })[],
  ) => {
    const rows = records.map((payload, index) => ({ id: payload.id ?? String(index), payload }));
    replaceCatalog(db, kind, 'trattoria', rows, '');
  };
  const floor = { name: 'Sala', sortOrder: 0, schedule: null };
  store('floor', [
    { ...floor, id: 'hall' },
    { ...floor, id: 'garden', name: 'Giardino', sortOrder: 1, schedule: LONG_AGO },
  ] as CatalogFloor[]);
  store('table', [
    table('t1'),
    table('t2'),
    table('t3', { schedule: LONG_AGO }),
    table('t9a', half),
    table('t9b', half),
    table('g1', { floorId: 'garden' }),
    table('g2', { floorId: 'garden' }),
    table('bar', { floorId: null }),
  ]);
  store('permission', permissions.map((key) => ({ key })) as CatalogRecords['permission'][]);
  if (coverCents !== null) {
    store('cover', [{ id: 'cover', name: 'Coperto', priceCents: coverCents, vatRatePercent: 10 }]);
  }
  const visited: (string | null)[] = [];
  const page = new FloorPage(db, { kick() {} }, 'trattoria', (orderId) => visited.push(orderId));
  const drawn = (tabId: string) => planShapes(page.state.get().floor, tabId);
  const tabs = () => floorTabs(page.state.get().floor.floors, page.state.get().floor.tables).map(({ label }) => label);
  const front = () => {
    const { floor, tabId } = page.state.get();
    return activeTab(floorTabs(floor.floors, floor.tables), tabId);
  };
  return { db, page, visited, drawn, tabs, front };
}

it('draws what is laid now, and wherever somebody still sits', () => {
  const { db, page, drawn, tabs } = openFloor();
  expect(tabs()).toEqual(['Sala', 'Senza piano']);
  expect(drawn('hall').map(({ label, parts }) => [label, parts])).toEqual([
    ['T1', undefined],
    ['T2', undefined],
    ['T9', 2],
  ]);
  addOrder(db, 'late guests', { tableId: 'g1' });
  addOrder(db, 'half a table', { tableId: 't9b', paidCents: 100 });
  page.comeToFront()();
  expect(tabs()).toEqual(['Sala', 'Giardino', 'Senza piano']);
  expect(drawn('garden').map(({ label }) => label)).toEqual(['G1']);
  expect(drawn('hall').at(-1)).toMatchObject({ id: 't9', tone: 'active' });
});

it('tells who sits, who pays and what is owed', () => {
  const { db, page, drawn } = openFloor();
  addOrder(db, 'first', { tableId: 't1', people: 2, paidCents: 0 });
  addItem(db, 'first', 'pizza', { unitPriceCents: 1000, quantity: 4 });
  addOrder(db, 'second', { tableId: 't1', people: 1, paidCents: 1500, createdAt: '2026-03-01T18:00:00.000Z' });
  addItem(db, 'second', 'wine', { unitPriceCents: 2000 });
  addOrder(db, 'not sent yet', { tableId: 't2', people: 3 });
  addOrder(db, 'gone', { tableId: 'sold', people: 0 });
  addOrder(db, 'at the counter', { tableId: null });
  addOrder(db, 'away', { tableId: null, channel: 'takeaway' });
  page.comeToFront()();

  const [t1, t2] = drawn('hall');
  expect(t1).toMatchObject({ tone: 'paying', covers: '3', due: '€ 45,00' });
  expect(t2).toMatchObject({ tone: 'active', covers: '3', due: undefined });
  const { floor } = page.state.get();
  expect(openTableRows(floor).map(({ tableName, remainingCents }) => [tableName, remainingCents])).toEqual([
    ['T1', 500],
    ['T1', 4000],
    ['Tavolo non più in catalogo', 0],
    ['T2', 0],
  ]);
  expect([floor.counterOrders.map(({ id }) => id), floor.otherChannelCount]).toEqual([['at the counter'], 1]);
});

it('shows by itself what another device does, until somebody leaves the floor', () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-01T20:00:00Z') });
  const { db, page, drawn } = openFloor();
  const leave = page.comeToFront();
  const dish = (id: string) => {
    addItem(db, 'theirs', id, { unitPriceCents: 1000 });
    vi.runOnlyPendingTimers();
    return drawn('hall')[0]!.due;
  };
  addOrder(db, 'theirs', { tableId: 't1', paidCents: 0 });
  expect([dish('pasta'), dish('fish')]).toEqual(['€ 10,00', '€ 20,00']);
  leave();
  expect([dish('cake'), vi.getTimerCount()]).toEqual(['€ 20,00', 0]);
  page.comeToFront()();
  expect(drawn('hall')[0]!.due).toBe('€ 30,00');
  vi.useRealTimers();
});

it('opens the oldest order of a table for everybody, and a new one only for who may write', () => {
  const { db, page, visited } = openFloor({ permissions: [] });
  addOrder(db, 'younger', { tableId: 't1', createdAt: '2026-03-01T20:00:00.000Z' });
  addOrder(db, 'older', { tableId: 't1' });
  page.pressTable('t1');
  page.pressTable('t2');
  expect(visited).toEqual(['older']);
  expect(page.state.get().failure).toMatch(/^Non puoi aprire ordini/);
  page.pressTable('t9');
  expect(page.state.get()).toMatchObject({ failure: null, dialog: { kind: 'parts', parentId: 't9' } });
});

it.each([
  { coverCents: null, people: 0 },
  { coverCents: 250, people: 3 },
])('seats new guests once, however often it is tapped (cover: $coverCents)', ({ coverCents, people }) => {
  const { db, page, visited } = openFloor({ coverCents });
  const tap = () => (coverCents === null ? page.pressTable('t1') : page.seat('t1', people));
  page.pressTable('t1');
  if (coverCents !== null) {
    expect(page.state.get().dialog).toEqual({ kind: 'covers', table: { id: 't1', name: 'T1' } });
    tap();
  }
  tap();
  const orders = readOpenOrders(db, 'trattoria');
  expect(orders.map((order) => [order.tableId, order.people])).toEqual([['t1', people]]);
  expect(visited).toEqual([orders[0]!.id, orders[0]!.id]);
});

it('leads to guests who had booked, unless somebody has gone on to something else meanwhile', () => {
  const { page, visited } = openFloor();
  page.showReservations();
  page.welcome('in time');
  page.showCounter();
  page.welcome('late');
  expect([visited, page.state.get().dialog]).toEqual([['in time'], { kind: 'counter' }]);
});

it('says where a question went whose table a colleague has carried off', () => {
  const { db, page } = openFloor();
  page.comeToFront()();
  page.holdTable('t1');
  page.comeToFront()();
  expect(page.state.get()).toMatchObject({ dialog: { kind: 'card', tableId: 't1' }, failure: null });
  db.run(`DELETE FROM catalog_entity WHERE id = 't1'`);
  page.comeToFront()();
  expect(page.state.get()).toMatchObject({ dialog: null, failure: /^Il tavolo non è più disponibile/ });
});

it('opens on the floor of the table that was left', () => {
  const { db, page, front } = openFloor();
  addOrder(db, 'at the bar', { tableId: 'bar' });
  addOrder(db, 'late guests', { tableId: 'g1' });
  const tabAfter = (orderId: string) => {
    page.openRegister(orderId);
    page.comeToFront()();
    return front();
  };
  expect([tabAfter('late guests'), tabAfter('at the bar')]).toEqual(['garden', NO_FLOOR_ID]);
  page.showTab('garden');
  db.run(`DELETE FROM work_order WHERE id = 'late guests'`);
  page.comeToFront()();
  expect(front()).toBe('hall');
});
