import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { takePayment } from '../../store/payments/payment-fixtures';
import { asUserId } from '../../store/permissions/ids';
import { adoptServerOrderId } from '../../sync/cloud-ids/order-id-adoption';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import { cancelOrder } from './cancel-order';

const ENGINE = { kick: vi.fn() };
const MARTA = asUserId('marta');

let db: LocalDb;
beforeEach(() => {
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'error').mockReturnValue();
  db = newTillDb();
  addOrder(db, 'order');
});

it('cancels in the name of who approved it, though the cloud renamed the order meanwhile', async () => {
  const approve = async () => {
    db.transaction(() => adoptServerOrderId(db, 'order', 'renamed'));
    return MARTA;
  };
  expect(await cancelOrder(db, ENGINE, 'order', approve)).toBeNull();
  expect(readOrder(db, 'renamed')?.status).toBe('canceled');
  expect(queuedInLane(db, 'renamed')).toMatchObject([{ kind: 'cancelOrder', signerUserId: 'marta' }]);
});

it('changes nothing when nobody approves it', async () => {
  expect(await cancelOrder(db, ENGINE, 'order', async () => null)).toBeNull();
  expect(readOrder(db, 'order')?.status).toBe('open');
});

it.each([
  ['has ordered', () => addItem(db, 'order', 'wine')],
  ['has paid', () => takePayment(db, 'cash')],
])('leaves the order open when somebody %s while its end was approved', async (_what, happens) => {
  addItem(db, 'order', 'pizza');
  const approve = async () => {
    happens();
    return MARTA;
  };
  expect(await cancelOrder(db, ENGINE, 'order', approve)).toBe('Non è stato possibile: riprova.');
  expect(readOrder(db, 'order')?.status).toBe('open');
});

it('says that the order is over when it was closed meanwhile', async () => {
  addOrder(db, 'order', { status: 'closed' });
  expect(await cancelOrder(db, ENGINE, 'order', async () => MARTA)).toBe('Questo ordine non è più aperto.');
});

it('has the operator try again when the disk can’t even tell how the order stands', async () => {
  const disk = new FailingDisk();
  const busy = openTillDb(':memory:', undefined, disk.open);
  addOrder(busy, 'order');
  disk.refuses = () => true;
  expect(await cancelOrder(busy, ENGINE, 'order', async () => MARTA)).toBe('Non è stato possibile: riprova.');
});
