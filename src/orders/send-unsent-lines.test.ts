import { afterEach, expect, it, vi } from 'vitest';
import { log } from '../platform/log';
import { atEachStatement } from '../store/db/failing-disk-fixture';
import { onceDiskIsWell } from '../store/db/once-disk-is-well';
import { openTillDb } from '../store/db/open-till';
import type { LocalDb } from '../store/local-db';
import { addItem, addOrder, newTillDb } from '../store/orders/order-fixtures';
import { readItem } from '../store/orders/work-order-item';
import { queuePayment } from '../store/payments/payment-fixtures';
import { writeActivePermissions } from '../store/permissions/active-permissions';
import { queuedKinds } from '../sync/gestures/gesture-fixtures';
import { startPrinting } from '../sync/gestures/kitchen/kitchen-fixtures';
import { setActiveTicketPrinter } from '../sync/gestures/kitchen/ticket-printer';
import { sendUnsentLines } from './send-unsent-lines';

afterEach(() => setActiveTicketPrinter(null));

it.each<{ when: string; sheets: number; change?: (db: LocalDb) => void }>([
  { when: 'it has something new', sheets: 1 },
  {
    when: 'only a modifier concerns the kitchen',
    sheets: 1,
    change: (db) =>
      addItem(db, 'order', 'fish', { parentId: null }) &&
      addItem(db, 'order', 'lemon', { parentId: 'fish', primaryDepartmentIds: ['bar'] }),
  },
  {
    when: 'the cloud has refused something about it',
    sheets: 1,
    change: (db) => queuePayment(db, 'another', {}, 'flagged'),
  },
  { when: 'nobody in the kitchen has to do with it', sheets: 0, change: (db) => addItem(db, 'order', 'fish') },
  { when: 'the operator may not write', sheets: 0, change: (db) => writeActivePermissions(db, 'trattoria', [], '') },
  { when: 'it is closed', sheets: 0, change: (db) => addOrder(db, 'order', { status: 'closed' }) },
  { when: 'everything was sent', sheets: 0, change: (db) => addItem(db, 'order', 'fish', { status: 'fired' }) },
])('a payment sends an order to the kitchen when $when: $sheets', ({ sheets, change }) => {
  vi.spyOn(log, 'info').mockReturnValue();
  const db = newTillDb();
  const printed = startPrinting(db);
  writeActivePermissions(db, 'trattoria', ['order.write'], '');
  addOrder(db, 'order');
  addItem(db, 'order', 'fish', { primaryDepartmentIds: ['kitchen'] });
  change?.(db);
  sendUnsentLines(db, 'order');
  expect(printed).toHaveLength(sheets);
  if (sheets === 1) expect(readItem(db, 'fish')?.status).toBe('fired');
});

it('lets the payment go on when the kitchen can’t be asked', () => {
  const error = vi.spyOn(log, 'error').mockReturnValue();
  sendUnsentLines(
    {
      all: () => {
        throw new Error('disk full');
      },
    } as unknown as LocalDb,
    'order',
  );
  expect(error).toHaveBeenCalledOnce();
});

it('lets whoever takes the money try again when the disk keeps the kitchen from hearing of a dish', () =>
  atEachStatement(3, async (disk) => {
    const db = openTillDb(':memory:', undefined, disk.open);
    startPrinting(db);
    writeActivePermissions(db, 'trattoria', ['order.write'], '');
    addOrder(db, 'order');
    addItem(db, 'order', 'fish', { primaryDepartmentIds: ['kitchen'] });
    return async () => {
      await onceDiskIsWell(() => sendUnsentLines(db, 'order'));
      expect(await onceDiskIsWell(() => queuedKinds(db, 'order'))).toEqual(['submitOrder']);
    };
  }));
