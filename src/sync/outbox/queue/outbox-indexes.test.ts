import { expect, it } from 'vitest';
import type { LocalDb } from '../../../store/local-db';
import { addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { tillNow } from '../../../store/till-time';
import { markDone, markSending } from './command-moves';
import { laneToWaitFor, tableLaneToWaitFor } from './lanes-to-wait-for';
import { canStillLeave, hasSendable, nextSendable } from './next-sendable';
import { queued } from './outbox-fixture';
import { hasConfirmedSince, ordersSettledSince, pendingCount } from './outbox-queries';

it('finds everything that gestures and sends ask for without walking through what was settled', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  queued(db, 'order', { state: 'flagged' });
  const asked = new Set<string>();
  const listening: LocalDb = {
    ...db,
    all: (sql, params) => (asked.add(sql), db.all(sql, params)),
    run: (sql, params) => (asked.add(sql), db.run(sql, params)),
  };

  // Only the first gesture of a run has to find out how late it is.
  tillNow(listening);
  asked.clear();

  const id = queued(listening, 'other', { waitsForLane: 'order' });
  nextSendable(listening);
  hasSendable(listening, 'other');
  canStillLeave(listening, id);
  tableLaneToWaitFor(listening, 'table', 'new');
  laneToWaitFor(listening, 'customer');
  pendingCount(listening);
  hasConfirmedSince(listening, 'order', '');
  ordersSettledSince(listening, '');
  markSending(listening, id);
  markDone(listening, id);

  const steps = [...asked].flatMap((sql) => db.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`));
  const lookUps = steps
    .map(({ detail }) => detail)
    .filter((detail) => / (outbox_command|command|work_order)\b/.test(detail));
  expect(lookUps.length).toBeGreaterThan(10);
  expect(lookUps.filter((detail) => !/^SEARCH .*\((state=|id=|order_id=|rowid=)/.test(detail))).toEqual([]);
});
