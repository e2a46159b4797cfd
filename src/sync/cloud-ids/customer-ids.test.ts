import { beforeEach, expect, it, vi } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { queued } from '../outbox/queue/outbox-fixture';
import { adoptServerCustomerId } from './customer-id-adoption';

let renames: typeof import('./customer-renames');
beforeEach(async () => {
  vi.resetModules();
  renames = await import('./customer-renames');
});

it('follows a customer through every id they had, also when the ids go round in a circle', () => {
  renames.rememberCustomerRename('a', 'b');
  renames.rememberCustomerRename('b', 'c');
  expect(['a', 'c', 'x'].map(renames.currentCustomerId)).toEqual(['c', 'c', 'x']);
  renames.rememberCustomerRename('b', 'a');
  expect(renames.currentCustomerId('a')).toBe('a');
});

it.each([
  { kind: 'setOrderCustomer', before: { id: 'old', customerId: 'old' }, after: { id: 'old', customerId: 'new' } },
  { kind: 'updateCustomer', before: { id: 'old', note: 'old' }, after: { id: 'new', note: 'old' } },
  { kind: 'addOrderItem', before: { id: 'old', customerId: 'old' }, after: { id: 'old', customerId: 'old' } },
] as const)("queues $kind under the customer's present id", ({ kind, before, after }) => {
  const command = { id: '1', kind, orderId: 'old', waitsForLane: 'old', occurredAt: '', variables: before };
  renames.rememberCustomerRename('old', 'new');
  expect(renames.followCustomerRenames(command)).toEqual({
    ...command,
    orderId: 'new',
    waitsForLane: 'new',
    variables: after,
  });
  expect(command.variables).toBe(before);
});

it.each(['renamed', 'merged'] as const)("takes the cloud's id wherever the customer is named (%s)", (outcome) => {
  const db = newTillDb();
  const customer = (id: string) =>
    db.run(
      `INSERT INTO local_customer (id, location_id, origin, fields, created_at, updated_at)
        VALUES (?, 'roma', 'device', '{}', '', '')`,
      [id],
    );
  customer('till');
  if (outcome === 'merged') customer('cloud');
  addOrder(db, 'order');
  db.run(`UPDATE work_order SET customer_id = 'till'`);
  const ids = [
    queued(db, 'earlier', { variables: { note: 'till' } }),
    queued(db, 'till', { kind: 'createCustomer', variables: { id: 'till' }, state: 'done' }),
    queued(db, 'order', { kind: 'setOrderCustomer', variables: { customerId: 'till' }, waitsForLane: 'till' }),
    queued(db, 'order', { kind: 'addOrderItem', variables: { id: 'till' } }),
  ];
  db.run(`UPDATE outbox_command SET variables = 'unreadable' WHERE id = ?`, [
    queued(db, 'order', { kind: 'setOrderCustomer' }),
  ]);

  expect(adoptServerCustomerId(db, 'till', 'cloud')).toBe(outcome);
  expect(db.all('SELECT id FROM local_customer')).toEqual([{ id: 'cloud' }]);
  expect(db.all('SELECT customer_id FROM work_order')).toEqual([{ customer_id: 'cloud' }]);
  expect(ids.map((id) => commandOf(db, id))).toEqual([
    ['earlier', null, '{"note":"till"}'],
    ['cloud', null, '{"id":"cloud"}'],
    ['order', 'cloud', '{"customerId":"cloud"}'],
    ['order', null, '{"id":"till"}'],
  ]);
});

function commandOf(db: LocalDb, id: string) {
  return Object.values(db.all('SELECT order_id, waits_for_lane, variables FROM outbox_command WHERE id = ?', [id])[0]!);
}
