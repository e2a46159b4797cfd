import { expect, test } from 'vitest';
import { openTillDb } from '../store/db/open-till';
import { upsertOrder, type WrittenOrder } from '../store/orders/work-order';
import { isCounterRegister, openCounterOrder } from './counter-orders';

const order = (id: string, minute: number, facts: Partial<WrittenOrder> = {}): WrittenOrder => ({
  id,
  createdAt: `2026-12-19T20:0${minute}:00.000Z`,
  localUpdatedAt: '',
  locationId: 'here',
  tableId: null,
  channel: 'dine_in',
  status: 'open',
  people: 1,
  displayNumber: null,
  note: null,
  paidCents: null,
  serverUpdatedAt: null,
  ...facts,
});

test('the counter goes on with its newest open order', () => {
  const db = openTillDb(':memory:');
  expect(openCounterOrder(db, 'here')).toBeNull();
  for (const written of [
    order('old', 1),
    order('twin b', 2),
    order('twin a', 2),
    order('table', 3, { tableId: 't' }),
    order('takeaway', 3, { channel: 'takeaway' }),
    order('closed', 3, { status: 'closed' }),
    order('elsewhere', 3, { locationId: 'there' }),
  ]) {
    upsertOrder(db, written);
  }
  expect(openCounterOrder(db, 'here')).toBe('twin a');
  const caller = { phoneNumber: '010 1', channel: 'takeaway' } as const;
  const registers = [...['old', 'table', 'takeaway', null].map((orderId) => ({ orderId })), { orderId: null, caller }];
  expect(registers.map((shown) => isCounterRegister(db, 'here', shown))).toEqual([true, false, false, true, false]);
});
