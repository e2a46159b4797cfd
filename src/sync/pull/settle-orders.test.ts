import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { queued } from '../outbox/queue/outbox-fixture';
import type { CommandState } from '../outbox/queue/command-state';
import { holdAnswerSnapshot } from '../snapshots/held-snapshots';
import { snapshotOf } from '../snapshots/snapshot-fixtures';
import { answering, listedOrder } from './pull-fixtures';
import { settledBeforeStart, settleOrdersSince } from './settle-orders';

let db: LocalDb;
beforeEach(() => void (db = newTillDb()));

it.each<[what: string, state: CommandState, heldFrom: string | null, note: string, reads: number]>([
  ['accepted', 'done', null, 'mine', 0],
  ['accepted, and the cloud has told of the order', 'done', '2026-03-01T20:00:00.000Z', 'held', 0],
  ['refused', 'discarded', null, 'read', 1],
  ['refused, and the cloud had told of the order before', 'discarded', '2026-03-01T19:30:00.000Z', 'read', 1],
])('an order whose gesture was %s', async (_what, state, heldFrom, note, reads) => {
  addOrder(db, 'order', { note: 'mine', serverUpdatedAt: '2026-03-01T19:00:00.000Z' });
  const since = new Date().toISOString();
  queued(db, 'order', { state });
  if (heldFrom !== null) holdAnswerSnapshot(db, snapshotOf('order', { note: 'held', updatedAt: heldFrom }));
  const { executor, asked } = answering({ order: listedOrder('order', { note: 'read' }) });

  await settleOrdersSince(executor, db, 'trattoria', since);
  expect(readOrder(db, 'order')?.note).toBe(note);
  expect(asked).toHaveLength(reads);
});

it('finds what was refused right before the app ended, however far the clock was set forward since', async () => {
  addOrder(db, 'order', { note: 'mine' });
  queued(db, 'order', { state: 'discarded' });
  vi.useFakeTimers({ now: Date.now() + 30 * 24 * 3_600_000, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { executor } = answering({ order: listedOrder('order', { note: 'read' }) });
  await settleOrdersSince(executor, db, 'trattoria', settledBeforeStart(db));
  expect(readOrder(db, 'order')?.note).toBe('read');
});
