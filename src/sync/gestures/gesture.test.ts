import { beforeAll, expect, it } from 'vitest';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { submitOrderCommand } from '../outbox/commands/order-commands';
import { wasCommandPrinted } from '../outbox/printed-commands';
import { queuedInLane } from '../outbox/queue/outbox-queries';
import { changeOrder } from './gesture';
import { forwarded, queuedGestures } from './gesture-fixtures';
import { doSetOrderNote } from './lines/notes';

beforeAll(() => loadAtRestKey(memoryKeyStore()));

const FROM_HANDHELD = { orderId: 'order', locationId: 'trattoria', note: 'As the handheld says it' };

it("queues a handheld's command as the handheld made it", () => {
  const db = newTillDb();
  addOrder(db, 'order');
  doSetOrderNote(db, 'order', 'senza glutine', { ...forwarded(FROM_HANDHELD), signerToken: 'approved' });
  expect(readOrder(db, 'order')).toMatchObject({ note: 'senza glutine', localUpdatedAt: '2026-03-01T19:30:00.000Z' });
  expect(queuedInLane(db, 'order')).toMatchObject([
    {
      id: 'handheld-command',
      kind: 'setOrderNote',
      occurredAt: '2026-03-01T19:30:00.000Z',
      actorUserId: 'giulia',
      forwardingTerminalId: 'handheld-2',
      signerToken: 'approved',
    },
  ]);
  expect(queuedGestures(db, 'order')).toEqual([{ kind: 'setOrderNote', ...FROM_HANDHELD }]);
});

it('leaves no trace of a gesture whose command cannot be queued', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  doSetOrderNote(db, 'order', 'first', forwarded(FROM_HANDHELD));
  expect(() => doSetOrderNote(db, 'order', 'again', forwarded(FROM_HANDHELD))).toThrow();
  expect(readOrder(db, 'order')?.note).toBe('first');
  expect(queuedInLane(db, 'order')).toHaveLength(1);
});

it("says that this till printed a handheld's sheet, to the cloud and to itself", () => {
  const db = newTillDb();
  addOrder(db, 'order');
  const gesture = forwarded({ orderId: 'order', itemIds: ['a'] });
  changeOrder(db, 'order', gesture, (_order, on, queue) =>
    queue(submitOrderCommand({ ...on, printedByTerminal: true })),
  );
  expect(queuedGestures(db, 'order')).toEqual([
    { kind: 'submitOrder', orderId: 'order', itemIds: ['a'], printedByTerminal: true },
  ]);
  expect(wasCommandPrinted(db, 'handheld-command', 'local')).toBe(true);
});
