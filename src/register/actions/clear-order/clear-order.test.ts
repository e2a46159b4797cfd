import { expect, it, vi } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { removeItem, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { queuePayment } from '../../../store/payments/payment-fixtures';
import { asUserId } from '../../../store/permissions/ids';
import { rememberLineRenames } from '../../../sync/cloud-ids/line-renames';
import { queuedGestures } from '../../../sync/gestures/gesture-fixtures';
import { clearableRows } from './clearable-rows';
import { removeOrderRows, type Approve } from './remove-order-rows';

function orderOf(lines: Record<string, Partial<WorkOrderItem>>) {
  const db = newTillDb();
  addOrder(db, 'order');
  Object.entries(lines).forEach(([id, facts], sortIndex) =>
    addItem(db, 'order', id, { name: id, sortIndex, ...facts }),
  );
  return db;
}

const DINNER = {
  fish: { status: 'fired', primaryDepartmentIds: ['kitchen'] },
  wine: {},
  seconds: { type: 'course', unitPriceCents: 0 },
  discount: { type: 'discount', unitPriceCents: -500 },
} as const;

const removedFrom = (db: ReturnType<typeof orderOf>) =>
  queuedGestures(db, 'order').map((command) => (command as { id?: string }).id);

it('empties an order from what leans on other lines to what the kitchen has, on one approval', async () => {
  const db = orderOf(DINNER);
  const approve = vi.fn<Approve>(async () => ({ signer: asUserId('marta') }));
  const itemIds = clearableRows(db, 'order').rows.map(({ id }) => id);
  const notice = expect.stringContaining('avvisa chi cucina');
  expect(await removeOrderRows(db, { orderId: 'order', itemIds }, approve)).toEqual({ kind: 'done', notice });
  expect(approve.mock.calls).toEqual([[{ gesture: 'removeFired', subject: 'fish' }]]);
  expect(removedFrom(db)).toEqual(['discount', 'seconds', 'fish', 'wine']);
});

it('removes a cover that the cloud has renamed while somebody was looked for', async () => {
  const db = orderOf({ cover: { type: 'cover', status: 'fired' } });
  const approve: Approve = async () => {
    db.run(`UPDATE work_order_item SET id = 'cover in the cloud'`);
    rememberLineRenames([{ from: 'cover', to: 'cover in the cloud' }]);
    return { signer: null };
  };
  expect(await removeOrderRows(db, { orderId: 'order', itemIds: ['cover'] }, approve)).toEqual({ kind: 'done' });
  expect(queuedGestures(db, 'order')).toMatchObject([{ kind: 'setOrderPeople', people: 0 }]);
});

it('removes nothing without the approval, and what has gone meanwhile only once', async () => {
  const db = orderOf(DINNER);
  const request = { orderId: 'order', itemIds: ['fish', 'wine', 'discount'] };
  expect(await removeOrderRows(db, request, async () => null)).toEqual({ kind: 'cancelled' });
  expect(removedFrom(db)).toEqual([]);
  const approve: Approve = async () => {
    removeItem(db, 'wine');
    return { signer: null };
  };
  expect(await removeOrderRows(db, request, approve)).toMatchObject({ kind: 'done' });
  expect(removedFrom(db)).toEqual(['discount', 'fish']);
});

it.each<{ order: string; lines: Record<string, Partial<WorkOrderItem>>; clears: string[]; reason?: string }>([
  {
    order: 'nothing but an empty cover',
    lines: { cover: { type: 'cover', quantity: 0 } },
    clears: [],
    reason: 'L’ordine è già vuoto.',
  },
  { order: 'a dish to deliver', lines: { fish: {}, fee: { type: 'delivery_fee' } }, clears: ['fish'] },
  { order: 'a paid dish and another', lines: { paid: {}, fish: {} }, clears: ['fish'] },
  {
    order: 'a paid dish',
    lines: { paid: {} },
    clears: [],
    reason: 'Questa riga è già stata pagata: non si può più cambiare.',
  },
])('emptying $order takes off $clears', ({ lines, clears, reason = null }) => {
  const db = orderOf(lines);
  if ('paid' in lines) queuePayment(db, 'payment', { mode: 'items', items: [{ orderItemId: 'paid', quantity: 1 }] });
  const clearable = clearableRows(db, 'order');
  expect([clearable.rows.map(({ id }) => id), clearable.reason]).toEqual([clears, reason]);
});

it('keeps a dish that a guest has paid for while somebody was looked for', async () => {
  const db = orderOf({ fish: { status: 'fired' } });
  const approve: Approve = async () => {
    queuePayment(db, 'payment', { mode: 'items', items: [{ orderItemId: 'fish', quantity: 1 }] });
    return { signer: null };
  };
  const outcome = await removeOrderRows(db, { orderId: 'order', itemIds: ['fish'] }, approve);
  expect(outcome).toMatchObject({ kind: 'failed', error: { rule: 'item_already_paid' } });
});
