import { beforeEach, expect, it } from 'vitest';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import type { CatalogDeliveryZone } from '../../../store/catalogue/records';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { orderTotals } from '../../../store/orders/order-totals';
import { readOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { rememberCustomerRename } from '../../cloud-ids/customer-renames';
import { markDone } from '../../outbox/queue/command-moves';
import { queuedInLane } from '../../outbox/queue/outbox-queries';
import { doCreateLiteCustomer } from '../customers/lite-customer';
import { doApplyDiscount } from '../discounts/apply-discount';
import { queuedGestures } from '../gesture-fixtures';
import { doSetOrderDelivery } from './delivery';
import { doSetOrderCustomer, doSetOrderPickup } from './order-customer';

const ORDER = { orderId: 'order', locationId: 'trattoria' };
const PICKUP = { ...ORDER, customerName: 'Anna', customerPhone: '347 1', scheduledAt: null };
const DOOR = {
  street: 'Via Roma',
  houseNumber: '1',
  postalCode: '20121',
  city: 'Milano',
  province: 'MI',
  notes: 'citofono',
};

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order', { customerId: 'rossi', addressId: 'home' });
});

const newCustomer = () =>
  doCreateLiteCustomer(db, {
    locationId: 'trattoria',
    firstName: 'Ugo',
    lastName: 'Neri',
    companyName: null,
    phone: null,
  }).customerId;
const lanesWaitedFor = () =>
  db
    .all(`SELECT waits_for_lane AS lane FROM outbox_command WHERE order_id = 'order' ORDER BY seq`)
    .map(({ lane }) => lane);

it('keeps the customer of a pickup that names none', () => {
  doSetOrderPickup(db, PICKUP);
  expect(readOrder(db, 'order')).toMatchObject({ customerId: 'rossi', customerName: 'Anna', customerPhone: '347 1' });
  doSetOrderPickup(db, { ...PICKUP, customerId: null });
  expect(readOrder(db, 'order')?.customerId).toBeNull();
  const sent = { kind: 'setOrderPickup', ...PICKUP };
  expect(queuedGestures(db, 'order')).toEqual([sent, { ...sent, customerId: null }]);
});

it('has an order wait for its customer, until the cloud knows them', () => {
  const customerId = newCustomer();
  doSetOrderPickup(db, { ...PICKUP, customerId });
  doSetOrderCustomer(db, { ...ORDER, customerId });
  doSetOrderDelivery(db, { ...ORDER, ...DOOR, deliveryZoneId: null });
  doSetOrderDelivery(db, { ...ORDER, ...DOOR, deliveryZoneId: null, addressId: 'door' });
  markDone(db, queuedInLane(db, customerId)[0]!.id);
  doSetOrderCustomer(db, { ...ORDER, customerId });
  expect(lanesWaitedFor()).toEqual([customerId, customerId, null, customerId, null]);
});

it('names a customer by the id that the cloud has given them since', () => {
  rememberCustomerRename('here', 'cloud');
  for (const name of [doSetOrderCustomer, doSetOrderPickup]) {
    name(db, { ...PICKUP, customerId: 'here' });
    expect(readOrder(db, 'order')?.customerId).toBe('cloud');
    doSetOrderCustomer(db, { ...ORDER, customerId: null });
  }
});

it('puts a name on an order that is closed, not on one that was canceled', () => {
  addOrder(db, 'closed', { status: 'closed' });
  addOrder(db, 'canceled', { status: 'canceled' });
  doSetOrderCustomer(db, { ...ORDER, orderId: 'closed', customerId: 'rossi' });
  expect(readOrder(db, 'closed')?.customerId).toBe('rossi');
  expect(() => doSetOrderCustomer(db, { ...ORDER, orderId: 'canceled', customerId: 'rossi' })).toThrow(
    'Order canceled is canceled: the till cannot act on it',
  );
});

function drawZones(...zones: Pick<CatalogDeliveryZone, 'deliveryFeeCents' | 'id' | 'vatRate'>[]): void {
  const zone = { name: '', postalCodes: [], minOrderCents: 0, extraMinutes: 0, sortOrder: 0, archivedAt: null };
  const records = zones.map((facts) => ({ id: facts.id, payload: { ...zone, ...facts } }));
  replaceCatalog(db, 'deliveryZone', 'trattoria', records, '');
}

const feeIn = (deliveryZoneId: string | null) => {
  doSetOrderDelivery(db, { ...ORDER, ...DOOR, deliveryZoneId });
  return readItems(db, 'order').filter(({ type }) => type === 'delivery_fee');
};

it("charges the zone's fee once, whatever zone it becomes", () => {
  drawZones({ id: 'centre', deliveryFeeCents: 350, vatRate: 10 }, { id: 'hills', deliveryFeeCents: 0, vatRate: 22 });
  addItem(db, 'order', 'pizza', { sortIndex: 4 });

  const [fee] = feeIn('centre');
  expect(fee).toMatchObject({
    name: 'Consegna',
    unitPriceCents: 350,
    quantity: 1,
    vatRateBasisPoints: 1000,
    sortIndex: 5,
  });
  expect(feeIn('hills')).toEqual([{ ...fee, unitPriceCents: 0, vatRateBasisPoints: 2200 }]);
  expect(feeIn('forgotten')).toMatchObject([{ id: fee!.id, status: 'deleted' }]);
  expect(readOrder(db, 'order')).toMatchObject({
    deliveryZoneId: 'forgotten',
    deliveryNotes: 'citofono',
    addressId: 'home',
  });
  expect(feeIn('centre')).toHaveLength(2);
  expect(queuedGestures(db, 'order')[0]).toEqual({
    kind: 'setOrderDelivery',
    ...ORDER,
    ...DOOR,
    deliveryZoneId: 'centre',
  });
});

it('leaves the fee alone when only the note for the courier is corrected', () => {
  // Another till took the order, and this one was never told of zones.
  addOrder(db, 'order', { deliveryZoneId: 'centre' });
  addItem(db, 'order', 'fee', { type: 'delivery_fee', unitPriceCents: 350 });
  expect(feeIn('centre')).toMatchObject([{ id: 'fee', status: 'new', unitPriceCents: 350 }]);

  drawZones({ id: 'centre', deliveryFeeCents: 400, vatRate: 10 });
  addOrder(db, 'order', { deliveryZoneId: 'centre', paidCents: 350 });
  expect(feeIn('centre')).toMatchObject([{ unitPriceCents: 350 }]);
  addOrder(db, 'order', { deliveryZoneId: 'centre', paidCents: 0 });
  expect(feeIn('centre')).toMatchObject([{ unitPriceCents: 400 }]);
});

it('keeps the zone whose fee a discount needs', () => {
  drawZones({ id: 'centre', deliveryFeeCents: 350, vatRate: 10 });
  addItem(db, 'order', 'pizza', { unitPriceCents: 800 });
  feeIn('centre');
  doApplyDiscount(db, { orderId: 'order', percentBasisPoints: 10_000 });
  expect(() => feeIn(null)).toThrow('Delivery change would orphan the discount at VAT rate 10%');
  expect(readOrder(db, 'order')?.deliveryZoneId).toBe('centre');
  expect(orderTotals(db, 'order').totalCents).toBe(0);
});
