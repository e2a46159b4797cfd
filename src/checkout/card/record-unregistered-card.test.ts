import { beforeEach, expect, it, vi } from 'vitest';
import { beginCardTx, markSent, settle } from '../../card/ledger/card-tx-moves';
import { log } from '../../platform/log';
import { readOrderPayments } from '../../store/payments/local-payment';
import { writeActivePermissions } from '../../store/permissions/active-permissions';
import { doCancelOrder } from '../../sync/gestures/order/order-life';
import { openCheckout } from '../services/checkout-fixture';
import { recordUnregisteredCard } from './record-unregistered-card';

beforeEach(() => void vi.spyOn(log, 'info').mockReturnValue());

/** An order of 10 euros, for which a card was charged. */
async function charged(amountCents: number) {
  const till = await openCheckout();
  const { db, services } = till;
  writeActivePermissions(db, 'porto', ['payment.write'], '');
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 1000);
  const begun = beginCardTx(db, { posId: 'pos', orderId, amountCents });
  const txId = begun.ok ? begun.tx.id : '';
  markSent(db, txId);
  settle(db, txId, { outcome: 'approved', resultCode: '00' });
  return { ...till, orderId, record: () => recordUnregisteredCard(db, services, 'porto', txId) };
}

it('records a charge once, however often it is asked', async () => {
  const { db, record, orderId } = await charged(1000);
  expect([record(), record()]).toEqual([{ ok: true }, { ok: true }]);
  expect(readOrderPayments(db, orderId)).toMatchObject([{ method: 'card', amountCents: 1000 }]);
});

it.each<[string, number, (till: Awaited<ReturnType<typeof charged>>) => void, string]>([
  ['more than is due', 1200, () => {}, 'Non si può registrare: la cifra supera quello che resta da incassare.'],
  ['for an order that was given up', 1000, ({ db, orderId }) => doCancelOrder(db, orderId), 'L’ordine è già chiuso'],
  [
    'by somebody who may take no money',
    1000,
    ({ db }) => writeActivePermissions(db, 'porto', [], ''),
    'Questo accesso non ha il permesso',
  ],
])('records nothing %s', async (_what, amountCents, happens, reason) => {
  const till = await charged(amountCents);
  happens(till);
  expect(till.record()).toMatchObject({ ok: false, reason: expect.stringContaining(reason) });
  expect(readOrderPayments(till.db, till.orderId)).toEqual([]);
});
