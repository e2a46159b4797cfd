import { expect, it } from 'vitest';
import { newTillDb } from '../orders/order-fixtures';
import {
  attachCardTx,
  markPaymentRefused,
  markPaymentSynced,
  readLocalPayment,
  readOrderPayments,
  unsyncedPayments,
} from './local-payment';
import { takePayment } from './payment-fixtures';

const LATER = '2026-03-01T21:05:00.000Z';

it('takes a payment once, however often the gesture comes', () => {
  const db = newTillDb();
  const first = takePayment(db, 'payment', { lotteryCode: 'ABCD1234' });
  expect(takePayment(db, 'payment', { amountCents: 9900 }, LATER)).toEqual(first);
  expect(readOrderPayments(db, 'order')).toEqual([first]);
  expect(db.all('SELECT lottery_code FROM local_payment')).toEqual([{ lottery_code: 'ABCD1234' }]);
});

it('lists payments of the same instant by id', () => {
  const db = newTillDb();
  for (const id of ['b', 'a']) takePayment(db, id);
  expect(readOrderPayments(db, 'order').map(({ id }) => id)).toEqual(['a', 'b']);
});

it('never lets a refusal override what the cloud has acknowledged', () => {
  const db = newTillDb();
  takePayment(db, 'payment');
  markPaymentRefused(db, 'payment', 'order_not_open', 'command', LATER);
  const refusal = { refusedRule: 'order_not_open', refusedAt: LATER, refusedCommandId: 'command' };
  expect(unsyncedPayments(db)).toMatchObject([refusal]);

  markPaymentSynced(db, 'payment', 'server payment', LATER);
  markPaymentRefused(db, 'payment', 'order_not_open', 'command', LATER);
  expect(unsyncedPayments(db)).toEqual([]);
  const accepted = { refusedRule: null, refusedAt: null, refusedCommandId: null, serverPaymentId: 'server payment' };
  expect(readLocalPayment(db, 'payment')).toMatchObject(accepted);
});

it('is paid by one charge only', () => {
  const db = newTillDb();
  takePayment(db, 'payment');
  expect([attachCardTx(db, 'payment', 'first'), attachCardTx(db, 'payment', 'second')]).toEqual([true, false]);
  expect(readLocalPayment(db, 'payment')?.cardTxId).toBe('first');
});

it('keeps an empty receipt apart from a missing or unreadable one', () => {
  const db = newTillDb();
  expect(takePayment(db, 'empty', { lines: [] }).lines).toEqual([]);
  expect(takePayment(db, 'elsewhere').lines).toBeNull();
  for (const stored of ['', 'null', '{}', '[{']) {
    db.run('UPDATE local_payment SET lines = ?', [stored]);
    expect(readLocalPayment(db, 'empty')?.lines).toBeNull();
  }
});

it('refuses to count a broken amount', () => {
  const db = newTillDb();
  takePayment(db, 'payment');
  db.run('UPDATE local_payment SET amount_cents = 10.5');
  expect(() => readOrderPayments(db, 'order')).toThrow('Column "amount_cents" is not a safe integer: 10.5');
});
