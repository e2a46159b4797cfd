import { beforeEach, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { takePayment } from '../../store/payments/payment-fixtures';
import { asUserId } from '../../store/permissions/ids';
import { adoptServerOrderId } from '../../sync/cloud-ids/order-id-adoption';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import { cancelFailureText, cancelOrder } from './cancel-order';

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
  expect(await cancelOrder(db, ENGINE, 'order', approve)).toBe(true);
  expect(readOrder(db, 'renamed')?.status).toBe('canceled');
  expect(queuedInLane(db, 'renamed')).toMatchObject([{ kind: 'cancelOrder', signerUserId: 'marta' }]);
});

it('changes nothing when nobody approves it', async () => {
  expect(await cancelOrder(db, ENGINE, 'order', async () => null)).toBe(false);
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
  const error = await cancelOrder(db, ENGINE, 'order', approve).catch((reason: unknown) => reason);
  expect(cancelFailureText(db, 'order', error)).toBe('Non è stato possibile: riprova.');
  expect(readOrder(db, 'order')?.status).toBe('open');
});

it('says that the order is over when it was closed meanwhile', async () => {
  addOrder(db, 'order', { status: 'closed' });
  const error = await cancelOrder(db, ENGINE, 'order', async () => MARTA).catch((reason: unknown) => reason);
  expect(cancelFailureText(db, 'order', error)).toBe('Questo ordine non è più aperto.');
});
