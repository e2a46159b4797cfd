import { beforeEach, expect, it, vi } from 'vitest';
import { createCloud } from '../../../../../dev/cloud/cloud';
import { osteria } from '../../../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../../../dev/cloud/executor-as';
import { syncCatalog } from '../../../../store/catalogue/download/sync-catalog';
import { openTillDb } from '../../../../store/db/open-till';
import type { LocalDb } from '../../../../store/local-db';
import { orderTotalsOf, toDiscountBaseLine } from '../../../../store/orders/order-totals';
import { readOpenOrders, readOrder } from '../../../../store/orders/work-order';
import { readItem, readItems } from '../../../../store/orders/work-order-item';
import { adoptServerOrderId } from '../../../../sync/cloud-ids/order-id-adoption';
import { doCloseOrder } from '../../../../sync/gestures/order/order-life';
import { readCommand } from '../../../../sync/outbox/queue/outbox-queries';
import type { ForwardedCommand, ForwardedLine, ForwardOutcome } from '../../../../sync/send/handheld/forwarded-command';
import { lineOf, snapshotOf } from '../../../../sync/snapshots/snapshot-fixtures';
import { adoptForwardedOrder } from './adopt-forwarded-order';
import { applyForwardedCommand } from './apply-forwarded-command';
import type { ForwardableKind } from './replay-by-kind';

let db: LocalDb;
let given = 0;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = openTillDb(':memory:');
  await syncCatalog(executorAs(createCloud(osteria()), 'marta'), db, 'porto');
  apply('createOrder', { ...ORDER, id: 'order' }, { orderId: 'order' });
});

const ORDER = { locationId: 'porto', tableId: 'porto-tavolo-1', channel: 'dine_in', people: 2 };
const DISH = { id: 'dish', locationId: 'porto', orderId: 'order', quantity: 1, modifierOptionIds: [] };
const OLIVES = { optionId: 'olives', productId: 'olive', name: 'Olive', unitPriceCents: 100, vatRateBasisPoints: 1000 };
const LINE: ForwardedLine = {
  name: 'Focaccia',
  unitPriceCents: 450,
  vatRateBasisPoints: 1000,
  parentHasOwnPrice: true,
  modifiers: [OLIVES],
};

function apply(kind: string, variables: Record<string, unknown>, more: Partial<ForwardedCommand> = {}): ForwardOutcome {
  const command = { id: `command-${(given += 1)}`, kind, orderId: 'order', variables, ...more };
  const said = { occurredAt: '2026-12-24T19:00:00.000Z', actorUserId: 'luca' };
  return applyForwardedCommand(db, { ...said, ...command }, 'porto-cassa-1').outcome;
}

const ACCEPTED = { result: 'accepted' };
const INVALID = { result: 'refused', reason: 'invalid' };

it.each<[what: string, kind: string, variables: Record<string, unknown>, outcome: object, line?: object]>([
  ['a dish of the menu', 'addOrderItem', { ...DISH, productId: 'patate-fritte' }, ACCEPTED],
  ['a dish that only the handheld sells', 'addOrderItem', { ...DISH, productId: 'focaccia' }, ACCEPTED, LINE],
  ['a dish that nobody describes', 'addOrderItem', { ...DISH, productId: 'focaccia' }, INVALID],
  [
    'a dish at a price below nothing',
    'addOrderItem',
    { ...DISH, productId: 'focaccia' },
    INVALID,
    { ...LINE, unitPriceCents: -1 },
  ],
  [
    'an option that only the handheld sells',
    'addOrderItem',
    { ...DISH, productId: 'patate-fritte', modifierOptionIds: ['olives'] },
    ACCEPTED,
    LINE,
  ],
  ['a dish less than none', 'addOrderItem', { ...DISH, productId: 'patate-fritte', quantity: -5 }, INVALID],
  [
    'a dish of the menu at a price below nothing',
    'addOrderItem',
    { ...DISH, productId: 'patate-fritte', unitPriceCents: -900 },
    INVALID,
  ],
  [
    'more dishes than the cloud could count',
    'addOrderItem',
    { ...DISH, productId: 'patate-fritte', quantity: 2_147_483_000 },
    INVALID,
  ],
  [
    'a bill that no till can hold',
    'addFreeOrderItem',
    { id: 'dish', name: 'Torta', unitPriceCents: 2_000_000_000, vatRate: 1000, quantity: 2 },
    INVALID,
  ],
  ['guests by the million', 'setOrderPeople', { people: 2_000_000_000 }, INVALID],
  ['a party of less than nobody', 'createOrder', { ...ORDER, id: 'another', tableId: null, people: -3 }, INVALID],
  ['two changes in one', 'updateOrderItem', { id: 'dish', quantity: 2, note: null }, INVALID],
  ['more off than the order costs', 'applyOrderDiscount', { id: 'discount', amountCents: 99_999 }, INVALID],
  ['a course that the menu lacks', 'addOrderCourse', { id: 'course', productId: 'gone' }, ACCEPTED],
  ['money', 'recordPayment', {}, { result: 'refused', reason: 'not_forwardable' }],
  ['a second party at the table', 'createOrder', { ...ORDER, id: 'another' }, { result: 'merged', orderId: 'order' }],
  ['an order that is here', 'createOrder', { ...ORDER, id: 'order' }, { result: 'duplicate', orderId: 'order' }],
])('judges %s', (_what, kind, variables, outcome, line) => {
  const before = readItems(db, 'order').length;
  expect(apply(kind, variables, { line: line as ForwardedLine })).toEqual(outcome);
  if (outcome !== ACCEPTED) expect(readItems(db, 'order')).toHaveLength(before);
  expect(readOpenOrders(db, 'porto')).toHaveLength(1);
});

const ODD = [-5, 0, 1.5, 2 ** 31, 2 ** 53, 1e308, '', 'x', null, true, [], {}, [null], ['dish', 'dish']];
const GESTURES: Record<string, Record<string, unknown>> = {
  createOrder: { ...ORDER, id: 'another', tableId: null },
  addOrderItem: { ...DISH, id: 'new', productId: 'patate-fritte', unitPriceCents: 100, vatRate: 1000, name: 'Patate' },
  addFreeOrderItem: { id: 'new', name: 'Torta', unitPriceCents: 900, vatRate: 1000, quantity: 1, note: null },
  updateOrderItem: { id: 'dish' },
  setOrderItemModifiers: { id: 'dish', modifierOptionIds: [], printCorrection: true },
  applyOrderDiscount: { id: 'new' },
  setOrderPeople: { people: 2 },
  reorderOrderItems: { itemIds: ['dish'] },
  submitOrder: { itemIds: ['dish'] },
};

it.each(Object.keys(GESTURES))('keeps a table that adds up, whatever a handheld says in its %s', (kind) => {
  apply('addOrderItem', { ...DISH, productId: 'patate-fritte' });
  const members = [...Object.keys(GESTURES[kind]!), 'quantity', 'unitPriceCents', 'amountCents', 'percentBasisPoints'];
  for (const member of new Set(members)) {
    for (const odd of ODD) {
      apply(kind, { ...GESTURES[kind], [member]: odd }, { line: { ...LINE, [member]: odd } });
      for (const { id } of readOpenOrders(db, 'porto')) {
        const lines = readItems(db, id);
        expect(orderTotalsOf(lines).totalCents).toBeGreaterThanOrEqual(0);
        lines.forEach(toDiscountBaseLine);
      }
    }
  }
});

it.each([
  { quantity: -5 },
  { unitPriceCents: -850 },
  { unitPriceCents: 2 ** 31 },
  { unitPriceCents: 2 ** 40, quantity: 2 ** 20 },
  { vatRatePercent: 7.5 },
])('takes no order from a handheld with a line of %o', (impossible) => {
  adoptForwardedOrder(db, snapshotOf('theirs', { items: [lineOf('dish', impossible)] }));
  expect(readOrder(db, 'theirs')).toBeNull();
  adoptForwardedOrder(db, snapshotOf('theirs', { items: [lineOf('dish')] }));
  expect(readOrder(db, 'theirs')).not.toBeNull();
});

it('does a gesture once, also when its first copy took another way', () => {
  const add = { ...DISH, productId: 'patate-fritte' };
  expect(apply('addOrderItem', add, { id: 'first' })).toEqual(ACCEPTED);
  const again = { result: 'duplicate', orderId: 'order' };
  expect(apply('addOrderItem', add, { id: 'first' })).toEqual(again);
  apply('submitOrder', { orderId: 'order', locationId: 'porto', itemIds: ['dish'] });
  expect(apply('addOrderItem', add)).toEqual(again);
  expect(readItem(db, 'dish')!.status).toBe('fired');
  const off = { id: 'dish', locationId: 'porto' };
  expect(apply('removeOrderItem', off)).toEqual(ACCEPTED);
  expect(apply('removeOrderItem', off)).toEqual(again);
});

it('keeps two bills apart when another device has put a gesture of the one into the other', () => {
  const opening = { ...ORDER, id: 'another', tableId: null };
  const add = { ...DISH, orderId: 'another', productId: 'patate-fritte' };
  apply('createOrder', opening, { id: 'opening', orderId: 'another' });
  apply('addOrderItem', add, { id: 'first', orderId: 'another' });
  const again = { result: 'duplicate', orderId: 'order' };
  expect(apply('createOrder', { ...opening, id: 'order' }, { id: 'opening' })).toEqual(again);
  expect(apply('addOrderItem', { ...add, orderId: 'order' }, { id: 'first' })).toEqual(again);
  expect(apply('addOrderItem', { ...add, orderId: 'order' })).toEqual(again);
});

it('follows an order to its new id, and tells the cloud of it under that', () => {
  apply('addOrderItem', { ...DISH, productId: 'patate-fritte' });
  db.transaction(() => adoptServerOrderId(db, 'order', 'renamed'));
  const merged = { result: 'merged', orderId: 'renamed' };
  expect(apply('setOrderNote', { orderId: 'order', locationId: 'porto', note: 'x' }, { id: 'note' })).toEqual(merged);
  expect(apply('removeOrderItem', { id: 'dish', locationId: 'porto' }, { id: 'removal' })).toEqual(merged);
  const variablesOf = (id: string) => JSON.parse(readCommand(db, id)!.variables);
  expect(variablesOf('note')).toMatchObject({ orderId: 'renamed' });
  expect(variablesOf('removal')).toEqual({ id: 'dish', locationId: 'porto' });
  doCloseOrder(db, 'renamed');
  expect(apply('setOrderNote', { note: 'x' })).toEqual({ result: 'refused', reason: 'order_not_open' });
});

it('goes on after an order that it can’t read', () => {
  const snapshot = { id: 'theirs', locationId: 'porto', status: 'open', updatedAt: '', items: [{}] };
  adoptForwardedOrder(db, snapshot as never);
  expect(apply('setOrderNote', { note: 'x' }, { orderId: 'theirs' })).toEqual({
    result: 'refused',
    reason: 'unknown_order',
  });
});

/** One gesture of each kind, as a handheld says it. */
const SAID: Record<ForwardableKind, Record<string, unknown>> = {
  createOrder: { ...ORDER, id: 'another', tableId: 'porto-tavolo-2' },
  addOrderItem: { ...DISH, id: 'second', productId: 'patate-fritte' },
  addFreeOrderItem: { id: 'cake', name: 'Torta', unitPriceCents: 900, vatRate: 1000, quantity: 1 },
  removeOrderItem: { id: 'dish' },
  updateOrderItem: { id: 'dish', quantity: 2 },
  setOrderItemModifiers: { id: 'dish', modifierOptionIds: [], printCorrection: false, note: 'ben cotte' },
  setOrderNote: { note: 'di fretta' },
  applyOrderDiscount: { id: 'discount', amountCents: 10 },
  addOrderCourse: { id: 'marker', productId: null },
  sendOrderCourse: { courseItemId: 'course' },
  submitOrder: { itemIds: ['dish'] },
  reorderOrderItems: { itemIds: ['course', 'dish'] },
  cancelOrder: {},
  moveOrderToTable: { tableId: 'porto-tavolo-3' },
  setOrderPeople: { people: 3 },
};

it.each(Object.entries(SAID))('tells the cloud of a %s as the waiter sent it, so that it counts once', (kind, said) => {
  apply('addOrderItem', { ...DISH, productId: 'patate-fritte' });
  apply('addOrderCourse', { id: 'course', productId: null });
  expect(apply(kind, said, { id: 'theirs' })).toEqual(ACCEPTED);
  expect(readCommand(db, 'theirs')).toMatchObject({ kind, actorUserId: 'luca', forwardingTerminalId: 'porto-cassa-1' });
});
