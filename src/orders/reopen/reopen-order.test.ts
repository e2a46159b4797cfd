import { beforeEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { log } from '../../platform/log';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { syncCatalog } from '../../store/catalogue/download/sync-catalog';
import { readProducts } from '../../store/catalogue/readers/products';
import type { CatalogProduct } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder } from '../../store/orders/order-fixtures';
import { readOpenOrders, readOrder, type WorkOrder } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { queuedGestures, queuedKinds } from '../../sync/gestures/gesture-fixtures';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { roundHeads, sendAll } from '../../sync/send/send-passes';
import { group, option } from '../../register/modifiers/modifier-fixtures';
import { reopenClosedOrder, reopenTableChoice } from './reopen-order';

const MOZZARELLA = 'mozzarella-150';

let db: LocalDb;
let till: ReturnType<typeof openTillWithCloud>;
beforeEach(async () => {
  vi.spyOn(log, 'info').mockReturnValue();
  till = openTillWithCloud();
  db = till.db;
  expect(await syncCatalog(executorAs(till.cloud, 'marta'), db, 'porto')).toMatchObject({ status: 'applied' });
});

/** An order of last week, with one dish and what was chosen with it. */
function past(facts: Partial<WorkOrder>, dish: Partial<WorkOrderItem> = {}, ...choices: Partial<WorkOrderItem>[]) {
  addOrder(db, 'old', { locationId: 'porto', tableId: null, status: 'closed', people: 0, ...facts });
  addItem(db, 'old', 'dish', { productId: 'margherita', status: 'fired', ...dish });
  for (const [place, choice] of choices.entries()) {
    addItem(db, 'old', `choice-${place}`, { parentId: 'dish', status: 'fired', unitPriceCents: 0, ...choice });
  }
}

const linesOf = (orderId: string) =>
  readItems(db, orderId).map(({ name, quantity, unitPriceCents }) => [name, quantity, unitPriceCents]);

function sellAs(product: Partial<CatalogProduct>): void {
  const products = readProducts(db, 'porto').map((known) =>
    known.id === 'margherita' ? { ...known, ...product } : known,
  );
  replaceCatalog(
    db,
    'product',
    'porto',
    products.map((payload) => ({ id: payload.id, payload })),
    '',
  );
}

it('leaves the mozzarella off again, and the cloud takes the order as it stands', async () => {
  past(
    { note: 'Allergia' },
    { unitPriceCents: 600, quantity: 2, note: 'ben cotta' },
    { productId: 'mozzarella-150', name: 'Senza mozzarella', quantity: 2 },
  );
  const { orderId, ...lost } = reopenClosedOrder(db, 'old', null);
  expect(lost).toEqual({ skipped: [], lostDiscount: false });
  for (let heads = roundHeads(db); heads.length > 0; heads = roundHeads(db)) await sendAll(till.sender, db, heads);
  expect(till.serverOrder(orderId)).toMatchObject({
    note: 'Allergia',
    totalCents: 1500,
    items: [{ note: 'ben cotta', modifiers: [{ name: 'Senza mozzarella' }] }],
  });
  expect(readOrder(db, 'old')?.status).toBe('closed');
});

it('takes a side dish for today’s price, and of two options with one product the one that was chosen', () => {
  const side = { productId: 'patate-al-forno', name: 'Patate al forno', unitPriceCents: 100 };
  past({}, { productId: 'tagliata-di-manzo' }, { productId: 'media-0', name: 'Media' }, side);
  const { orderId } = reopenClosedOrder(db, 'old', null);
  expect(linesOf(orderId)).toContainEqual(['Patate al forno', 1, 350]);

  const [group] = readProducts(db, 'porto')
    .find(({ id }) => id === 'tagliata-di-manzo')!
    .modifierGroups.slice(-1);
  const potatoes = group!.options[0]!;
  sellAs({
    modifierGroups: [{ ...group!, options: [{ ...potatoes, id: 'large', name: 'Patate, doppie' }, potatoes] }],
  });
  addItem(db, 'old', 'dish', { productId: 'margherita' });
  db.run(`DELETE FROM work_order_item WHERE id = 'choice-0'`);
  const again = reopenClosedOrder(db, 'old', null);
  expect(queuedGestures(db, again.orderId)[1]).toMatchObject({ modifierOptionIds: [potatoes.id] });
});

it.each<{
  when: string;
  product?: Partial<CatalogProduct>;
  dish?: Partial<WorkOrderItem>;
  choice?: Partial<WorkOrderItem>;
}>([
  { when: 'is no longer sold', dish: { productId: 'gone' } },
  { when: 'has no price', product: { priceCents: null } },
  { when: 'has lost an option', choice: { name: 'Senza pomodoro' } },
  {
    when: 'can only have more of what the guest wanted none of',
    choice: { productId: MOZZARELLA, name: 'Niente mozzarella' },
  },
  {
    when: 'can only have what the guest wanted none of',
    product: { modifierGroups: [group('Aggiunte', [{ ...option('Mozzarella'), productId: MOZZARELLA }])] },
    choice: { productId: MOZZARELLA, name: 'Senza mozzarella' },
  },
  { when: 'takes fewer options of a kind', choice: { name: 'Integrale', quantity: 2 } },
])('names a dish that $when, and copies the others', ({ product, dish, choice }) => {
  if (product) sellAs(product);
  past({}, dish, ...(choice ? [choice] : []));
  addItem(db, 'old', 'torta', { type: 'free', name: 'Torta', unitPriceCents: 2000, sortIndex: 1 });
  addItem(db, 'old', 'discount', { type: 'discount', name: 'Sconto', unitPriceCents: -100, sortIndex: 2 });
  addItem(db, 'old', 'difference', { type: 'free', name: 'Differenza di conto', unitPriceCents: 750, sortIndex: 3 });
  const { orderId, ...lost } = reopenClosedOrder(db, 'old', null);
  expect(lost).toEqual({ skipped: ['Margherita'], lostDiscount: true });
  expect(linesOf(orderId)).toEqual([['Torta', 1, 2000]]);
});

it('keeps the price that was typed, and tells the cloud of a VAT rate of its own', () => {
  sellAs({ askPrice: { vatRatePercent: 10 } });
  past({}, { unitPriceCents: 900, vatRateBasisPoints: 2200 });
  const { orderId } = reopenClosedOrder(db, 'old', null);
  expect(queuedGestures(db, orderId)[1]).toMatchObject({ unitPriceCents: 900, vatRate: 2200 });
});

it.each(['gone', 'archived'])('promises no pickup in the past, nor a delivery to a zone that is %s', (zoneId) => {
  const [zone] = till.cloud.state.deliveryZones;
  const payload = { ...zone!, id: 'archived', postalCodes: [], archivedAt: '2026-03-05T09:00:00.000Z' };
  replaceCatalog(db, 'deliveryZone', 'porto', [{ id: payload.id, payload }], '');
  const facts = { customerName: 'Andrea', deliveryStreet: 'Via Prè', deliveryZoneId: zoneId };
  past({ channel: 'delivery', scheduledAt: '2026-03-01T19:30:00.000Z', ...facts });
  const { orderId } = reopenClosedOrder(db, 'old', null);
  expect(readOrder(db, orderId)).toMatchObject({ ...facts, scheduledAt: null, deliveryZoneId: null });
});

it('goes back to its table only while that is free', () => {
  const choice = (tableId: string | null) => reopenTableChoice(db, { locationId: 'porto', tableId }).kind;
  expect([choice(null), choice('porto-tavolo-4'), choice('gone')]).toEqual(['none', 'same', 'pick']);
  till.open('porto-tavolo-4');
  expect(choice('porto-tavolo-4')).toBe('pick');
});

it('writes nothing when a line fails, or when the order isn’t over', () => {
  past({}, { type: 'free', name: 'Reso', unitPriceCents: -100 });
  expect(() => reopenClosedOrder(db, 'old', null)).toThrow('not a positive amount');
  past({ status: 'open' });
  expect(() => reopenClosedOrder(db, 'old', null)).toThrow('not a closed or canceled order');
  expect(readOpenOrders(db, 'porto').map(({ id }) => id)).toEqual(['old']);
  expect(queuedKinds(db, 'old')).toEqual([]);
});
