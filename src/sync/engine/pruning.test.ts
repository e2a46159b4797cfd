import { afterEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { attachServerContactRecorder, noteServerDate } from '../../store/server-clock';
import { createPruning } from './pruning';

const TONIGHT = '2026-05-04T21:30:00.000Z';
const LAST_MONTH = '2026-04-04T21:30:00.000Z';

afterEach(() => void vi.useRealTimers());

it('goes by the house’s time, and forgets nothing before it is known', () => {
  vi.spyOn(log, 'info').mockReturnValue();
  vi.useFakeTimers({ now: Date.parse('2026-05-14T21:30:00.000Z') });
  const db = newTillDb();
  const detach = attachServerContactRecorder(db);
  addOrder(db, 'tonight', { status: 'closed', localUpdatedAt: TONIGHT });
  addOrder(db, 'last month', { status: 'closed', localUpdatedAt: LAST_MONTH });
  const isThere = () => ['tonight', 'last month'].map((id) => readOrder(db, id) !== null);

  const pruneIfDue = createPruning(db);
  pruneIfDue();
  expect(isThere()).toEqual([true, true]);
  noteServerDate(TONIGHT);
  pruneIfDue();
  expect(isThere()).toEqual([true, false]);
  detach();
});
