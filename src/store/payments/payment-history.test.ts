import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../orders/order-fixtures';
import { markPaymentSynced } from './local-payment';
import { orderMoneyAroundCardTx } from './money-around-card-tx';
import { listedPayment, queuePayment, takePayment } from './payment-fixtures';
import { orderPaymentHistory, paidItemQuantitiesOf } from './payment-history';
import { readServerOrderPayments, replaceServerOrderPayments } from './server-payments';

const NOW = '2026-03-01T22:00:00.000Z';

it('lists each payment once: the cloud’s by time, then those it has not listed yet', () => {
  const db = newTillDb();
  for (const id of ['by key', 'by answer', 'by id', 'done', 'waiting', 'given up']) takePayment(db, id);
  markPaymentSynced(db, 'by answer', 'listed b', NOW);
  queuePayment(db, 'by key', {}, 'done');
  queuePayment(db, 'by answer', {}, 'done');
  queuePayment(db, 'by id', { id: 'listed c' }, 'done');
  queuePayment(db, 'done', { id: 'new', chargedAmountCents: 700 }, 'done');
  queuePayment(db, 'waiting', { method: 'fatturaASeguire' }, 'flagged');
  queuePayment(db, 'given up', {}, 'discarded');
  db.run(`INSERT INTO outbox_command (id, kind, order_id, variables, occurred_at, state, updated_at)
    VALUES ('broken', 'recordPayment', 'order', '{', '', 'pending', '')`);
  const listed = [
    listedPayment('listed c', { createdAt: '2026-03-01T20:30:00.000Z' }),
    listedPayment('listed a', { idempotencyKey: 'by key' }),
    listedPayment('listed b', { emissionType: 'none' }),
  ];
  replaceServerOrderPayments(db, 'order', listed, NOW);

  expect(orderPaymentHistory(db, 'order')).toMatchObject([
    { id: 'listed a', source: 'server', emissionType: 'receipt' },
    { id: 'listed b', source: 'server', emissionType: null },
    { id: 'listed c', source: 'server' },
    { id: 'new', source: 'local', status: 'completed', amountCents: 700, queued: false },
    { id: 'waiting', source: 'local', status: 'deferred', amountCents: 1000, queued: true },
  ]);
});

it('counts the dishes that are paid for', () => {
  const db = newTillDb();
  const pizza = (quantity: number) => ({ mode: 'items' as const, items: [{ orderItemId: 'pizza', quantity }] });
  const listed = [listedPayment('a', pizza(1)), listedPayment('failed', { ...pizza(9), status: 'failed' })];
  replaceServerOrderPayments(db, 'order', listed, NOW);
  queuePayment(db, 'b', pizza(2));
  queuePayment(db, 'voucher', { ...pizza(1), method: 'voucher' });
  queuePayment(db, 'invoice to follow', { ...pizza(1), method: 'fatturaASeguire' });
  queuePayment(db, 'by amount', { ...pizza(9), mode: 'custom' });
  expect(paidItemQuantitiesOf(db, 'order')).toEqual(new Map([['pizza', 5]]));
});

it('leaves the data of every screen alone when the cloud lists the same payments again', () => {
  const db = newTillDb();
  replaceServerOrderPayments(db, 'order', [listedPayment('a')], NOW);
  const before = db.changes();
  replaceServerOrderPayments(db, 'order', [listedPayment('a')], '2026-03-01T23:00:00.000Z');
  expect(db.changes()).toBe(before);
  replaceServerOrderPayments(db, 'order', [], NOW);
  expect(readServerOrderPayments(db, 'order')).toEqual([]);
});

it('tells what else was paid on the order since a charge began', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'pizza', { unitPriceCents: 5000 });
  const at = (createdAt: string) => ({ createdAt });
  const startedAt = '2026-03-01T20:10:00.000Z';
  const listed = [
    listedPayment('at the same instant', at(startedAt)),
    listedPayment('later', at(NOW)),
    listedPayment('payment', at(NOW)),
    listedPayment('failed', { ...at(NOW), status: 'failed' }),
  ];
  replaceServerOrderPayments(db, 'order', listed, NOW);

  const charge = { id: 'charge', paymentId: 'payment', orderId: 'order', startedAt };
  expect(orderMoneyAroundCardTx(db, charge)).toEqual({ collectedCents: 3000, remainingCents: 2000, laterCents: 1000 });
  expect(orderMoneyAroundCardTx(db, { ...charge, orderId: null })).toBeNull();
  expect(orderMoneyAroundCardTx(db, { ...charge, orderId: 'pruned' })).toBeNull();
});
