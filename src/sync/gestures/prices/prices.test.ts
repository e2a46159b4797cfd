import { beforeEach, expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItem, readItems } from '../../../store/orders/work-order-item';
import { takePayment } from '../../../store/payments/payment-fixtures';
import { rememberLineRenames } from '../../cloud-ids/line-renames';
import { queuedInLane } from '../../outbox/queue/outbox-queries';
import { queuedGestures, queuedKinds } from '../gesture-fixtures';
import { doAddFreeItem } from './add-free-item';
import { doAddOrderItemAtPrice } from './add-at-price';
import { doSplitOrderItem } from './split-item';
import { doUpdateItemPrice } from './update-price';

const PIZZA = { productId: 'pizza', name: 'Pizza', unitPriceCents: 800, vatRateBasisPoints: 1000 };

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'dish', { unitPriceCents: 1000, quantity: 3, sortIndex: 1 });
});

const priceOf = (id: string) => readItem(db, id)?.unitPriceCents;
const topLevelLines = () => readItems(db, 'order').filter((line) => line.parentId === null);

it.each([
  { line: 'a dish in the kitchen', facts: { status: 'fired' } },
  { line: 'a modifier', facts: { parentId: 'dish' } },
  { line: 'the covers', facts: { type: 'cover' } },
] as const)('changes the price of $line', ({ facts }) => {
  addItem(db, 'order', 'line', facts);
  doUpdateItemPrice(db, 'line', 0);
  expect(priceOf('line')).toBe(0);
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'updateOrderItem', id: 'line', locationId: 'trattoria', unitPriceCents: 0 },
  ]);
});

it.each(['course', 'discount'] as const)('knows no price of a %s line', (type) => {
  addItem(db, 'order', 'line', { type });
  expect(() => doUpdateItemPrice(db, 'line', 500)).toThrow(expect.objectContaining({ reason: 'not_a_priced_row' }));
});

it.each(['dish', 'as the screen still calls it'])('keeps the price that a discount needs (%s)', (id) => {
  rememberLineRenames([{ from: 'as the screen still calls it', to: 'dish' }]);
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -1500 });
  expect(() => doUpdateItemPrice(db, id, 499)).toThrow(
    expect.objectContaining({
      reason: 'orphans_discount',
      message: 'Price change would orphan the discount at VAT rate 10%',
    }),
  );
  expect(priceOf('dish')).toBe(1000);
  doUpdateItemPrice(db, id, 500);
  expect(priceOf('dish')).toBe(500);
});

it('changes no price once money was taken here, even before the cloud knows', () => {
  takePayment(db, 'payment');
  const refusal = expect.objectContaining({ reason: 'order_already_paid' });
  expect(() => doUpdateItemPrice(db, 'dish', 1200)).toThrow(refusal);
  expect(() => doAddOrderItemAtPrice(db, { ...PIZZA, orderId: 'order', quantity: 1 }, 700, null)).toThrow(refusal);
  expect(topLevelLines()).toHaveLength(1);
  expect(queuedKinds(db, 'order')).toEqual([]);
});

it.each([
  { priceCents: 700, signers: [null, 'manager'] },
  { priceCents: 800, signers: [null] },
])('has the manager sign only a price that was changed: $priceCents', ({ priceCents, signers }) => {
  doAddOrderItemAtPrice(db, { ...PIZZA, orderId: 'order', quantity: 1 }, priceCents, 'manager');
  expect(queuedInLane(db, 'order').map((command) => command.signerUserId)).toEqual(signers);
});

const SPLIT = { itemId: 'dish', gesture: PIZZA, priceCents: 1000, priceSigner: 'manager', note: 'ben cotta' };

it('splits a piece off a line and puts it right behind, whatever a discount takes off', () => {
  addItem(db, 'order', 'discount', { type: 'discount', unitPriceCents: -3000, sortIndex: 2 });
  addItem(db, 'order', 'dessert', { sortIndex: 3 });
  const pieceId = doSplitOrderItem(db, SPLIT);
  expect(topLevelLines().map(({ id, quantity }) => [id, quantity])).toEqual([
    ['dish', 2],
    ['discount', 1],
    [pieceId, 1],
    ['dessert', 1],
  ]);
  expect(readItem(db, pieceId)).toMatchObject({ unitPriceCents: 1000, note: 'ben cotta' });
  expect(queuedGestures(db, 'order')).toMatchObject([
    { kind: 'addOrderItem', id: pieceId, quantity: 1 },
    { kind: 'updateOrderItem', id: pieceId, unitPriceCents: 1000 },
    // The cloud takes no piece away that the discount still needs.
    { kind: 'updateOrderItem', id: 'dish', quantity: 2 },
    { kind: 'updateOrderItem', id: pieceId, note: 'ben cotta' },
    { kind: 'reorderOrderItems', itemIds: ['dish', pieceId, 'dessert'] },
  ]);
});

it('moves nothing when the last line is split, and splits no single piece', () => {
  doUpdateItemPrice(db, 'dish', 800);
  doSplitOrderItem(db, { ...SPLIT, priceCents: null, note: null });
  expect(queuedKinds(db, 'order')).toEqual(['updateOrderItem', 'addOrderItem', 'updateOrderItem']);
  addItem(db, 'order', 'single');
  expect(() => doSplitOrderItem(db, { ...SPLIT, itemId: 'single' })).toThrow(
    'Row single has no second piece to split off',
  );
});

const FREE = { orderId: 'order', name: 'Torta', unitPriceCents: 0, vatRateBasisPoints: 1000, quantity: 2 };

it('adds a line that the operator made up, also for nothing', () => {
  const id = doAddFreeItem(db, FREE);
  expect(readItem(db, id)).toMatchObject({ type: 'free', name: 'Torta', unitPriceCents: 0, sortIndex: 2 });
  expect(queuedGestures(db, 'order')).toEqual([
    {
      kind: 'addFreeOrderItem',
      id,
      orderId: 'order',
      locationId: 'trattoria',
      name: 'Torta',
      unitPriceCents: 0,
      vatRate: 1000,
      quantity: 2,
    },
  ]);
  expect(() => doAddFreeItem(db, { ...FREE, unitPriceCents: -1 })).toThrow(
    'Free item price -1 is not a positive amount',
  );
});
