import { beforeEach, expect, it, vi } from 'vitest';
import { OrderStatus } from '../../api/schema-enums';
import { beginCardTx, markSent, settle } from '../../card/ledger/card-tx-moves';
import { log } from '../../platform/log';
import { readOrder } from '../../store/orders/work-order';
import { readLocalPayment, readOrderPayments } from '../../store/payments/local-payment';
import { setLocalOrderStatus } from '../../sync/send/discards/set-local-order-status';
import { openCheckout } from '../services/checkout-fixture';
import { recordUnregisteredCard } from './record-unregistered-card';

beforeEach(() => void vi.spyOn(log, 'info').mockReturnValue());

/** An order of 10 euros, for which a card was charged. */
async function charged(amountCents: number) {
  const till = await openCheckout();
  const { db, services } = till;
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 1000);
  const begun = beginCardTx(db, { posId: 'pos', orderId, amountCents });
  const txId = begun.ok ? begun.tx.id : '';
  markSent(db, txId);
  settle(db, txId, { outcome: 'approved', resultCode: '00' });
  return { ...till, orderId, txId, record: () => recordUnregisteredCard(db, services, 'porto', txId) };
}

it('records a charge once, however often it is asked', async () => {
  const { db, record, orderId } = await charged(1000);
  expect([record(), record()]).toEqual([{ ok: true }, { ok: true }]);
  expect(readOrderPayments(db, orderId)).toMatchObject([{ method: 'card', amountCents: 1000 }]);
});

it.each([OrderStatus.Canceled, OrderStatus.Closed])(
  'gives a charge its own bill where the order was %s elsewhere',
  async (status) => {
    const { db, record, orderId, txId, send } = await charged(1000);
    await send();
    setLocalOrderStatus(db, orderId, status);
    expect(record()).toEqual({ ok: true });
    const payment = readLocalPayment(db, txId)!;
    expect(payment).toMatchObject({ amountCents: 1000, method: 'card', lines: [{ vatRate: 1000, grossCents: 1000 }] });
    expect(payment.orderId).not.toBe(orderId);
    expect(readOrder(db, payment.orderId)?.status).toBe('closed');
    expect(await send()).toBe(0);
    expect(readLocalPayment(db, txId)?.syncedAt).not.toBeNull();
  },
);

it('has the bill grow by what was charged beyond it', async () => {
  const { db, record, orderId, txId, send } = await charged(1200);
  expect(record()).toEqual({ ok: true });
  expect(readLocalPayment(db, txId)).toMatchObject({ orderId, amountCents: 1200 });
  expect(readOrder(db, orderId)?.status).toBe('closed');
  expect(await send()).toBe(0);
});
