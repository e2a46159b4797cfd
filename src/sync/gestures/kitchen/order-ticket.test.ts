import { expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readOrder, type WorkOrder } from '../../../store/orders/work-order';
import { readItems } from '../../../store/orders/work-order-item';
import { readSheet } from './kitchen-fixtures';
import { buildTillTranchePayload } from './order-ticket';

const CONTEXT = { terminalId: 'till', floorName: 'Sala', tableName: '4' };
const FIRED_AT = '2026-03-01T19:30:00.000Z';

const newTicket = (fill: (db: LocalDb) => void, facts: Partial<WorkOrder> = {}) => {
  const db = newTillDb();
  addOrder(db, 'order', facts);
  fill(db);
  const allItems = readItems(db, 'order');
  const rows = allItems.filter((line) => line.status === 'new' && line.type !== 'course');
  return buildTillTranchePayload({
    order: readOrder(db, 'order')!,
    context: CONTEXT,
    allItems,
    rows,
    firedAt: FIRED_AT,
  });
};

it('writes identical dishes as one, under the course that they belong to', () => {
  const ticket = newTicket((db) => {
    const pasta = { productId: 'pasta', name: 'Pasta' };
    addItem(db, 'order', 'a', { ...pasta, sortIndex: 1 });
    addItem(db, 'order', 'b', { ...pasta, quantity: 2, sortIndex: 2 });
    addItem(db, 'order', 'named at the till', { ...pasta, name: 'Pasta di Gino', sortIndex: 3 });
    addItem(db, 'order', 'unsent course', { type: 'course', name: 'Vuoto', sortIndex: 4 });
    addItem(db, 'order', 'second course', { type: 'course', name: 'Secondi', sortIndex: 5 });
    addItem(db, 'order', 'c', { ...pasta, quantity: 2, sortIndex: 6 });
    addItem(db, 'order', 'c modifier', { name: 'Pepe', parentId: 'c', quantity: 4 });
  });
  expect(readSheet(ticket)).toEqual(['3 Pasta', '1 Pasta di Gino', '[Secondi]', '2 Pasta + Pepe']);
  expect(ticket.items.at(-1)?.modifiers).toMatchObject([{ name: 'Pepe', quantity: 2 }]);
});

it('tells the kitchen where the dishes go', () => {
  const atTable = newTicket(() => {}, { people: 2 });
  expect(JSON.parse(JSON.stringify(atTable))).toEqual({
    dedupKey: `order:${FIRED_AT}`,
    firedAt: FIRED_AT,
    orderId: 'order',
    terminalId: 'till',
    floorName: 'Sala',
    tableName: '4',
    channel: 'dine_in',
    people: 2,
    items: [],
  });
  const delivery = { channel: 'delivery', people: 0, customerName: 'Rossi', deliveryCity: 'Bari' } as const;
  expect(newTicket(() => {}, { ...delivery, expectedAt: FIRED_AT })).toMatchObject({
    customerName: 'Rossi',
    pickupAt: FIRED_AT,
    deliveryAddress: { street: null, houseNumber: null, postalCode: null, city: 'Bari' },
    people: undefined,
  });
});
