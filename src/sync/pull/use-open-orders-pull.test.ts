import { afterEach, expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { openHouse } from '../../../dev/cloud/orders/service-fixtures';
import { CloseOrderDocument, SetOrderNoteDocument } from '../../api/operations/orders';
import { log } from '../../store/log';
import { newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { PULL_INTERVAL_MS } from './open-orders-pull';
import { keepOrdersPulled } from './use-open-orders-pull';

afterEach(() => void vi.useRealTimers());

it('keeps the orders of an evening as the other tills leave them in the cloud', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-03-06T18:25:00.000Z') });
  vi.spyOn(log, 'info').mockReturnValue();
  const house = openHouse();
  const db = newTillDb();
  const engine = { status: () => ({ pending: 0 }), subscribe: () => () => {}, noteServerReached: () => {} };
  const stop = keepOrdersPulled(executorAs(house.cloud, 'marta'), db, engine, 'porto', async () => {});
  const nextPull = () => vi.advanceTimersByTimeAsync(PULL_INTERVAL_MS + 100);
  const orders = () => ['first', 'second'].map((id) => readOrder(db, id)?.status);

  house.open('first', { tableId: 'porto-tavolo-1', people: 3 });
  house.add('first', 'wine', 'barbera-d-asti');
  await nextPull();
  expect(readOrder(db, 'first')).toMatchObject({ status: 'open', tableId: 'porto-tavolo-1', people: 3 });
  expect(readItems(db, 'first').map(({ type }) => type)).toEqual(['cover', 'standard']);

  house.pay('first', 'payment', { mode: 'custom', amountCents: 500 });
  house.open('second');
  await nextPull();
  expect(orders()).toEqual(['open', 'open']);
  expect(collectedCentsOf(db, 'first')).toBe(500);

  house.done(SetOrderNoteDocument, { orderId: 'second', note: 'compleanno' });
  house.pay('first', 'rest');
  house.done(CloseOrderDocument, { orderId: 'first', reconcile: { occurredAt: new Date().toISOString() } });
  await nextPull();
  expect(orders()).toEqual(['closed', 'open']);
  expect(readOrder(db, 'second')?.note).toBe('compleanno');
  stop();
});
