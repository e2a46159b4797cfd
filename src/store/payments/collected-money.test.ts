import { expect, it } from 'vitest';
import type { LocalDb } from '../local-db';
import { addOrder, newTillDb } from '../orders/order-fixtures';
import { markPaidCentsAskedAt } from '../orders/work-order';
import { collectedCentsOf, remainingCentsOf } from './collected-money';
import { markPaymentSynced } from './local-payment';
import { listedPayment, queuePayment, takePayment } from './payment-fixtures';
import { replaceServerOrderPayments, type ServerOrderPayment } from './server-payments';

const [EARLY, MIDDLE, LATE] = ['2026-03-01T21:00:00.000Z', '2026-03-01T21:10:00.000Z', '2026-03-01T21:20:00.000Z'];

const list = (db: LocalDb, ...payments: ServerOrderPayment[]) =>
  replaceServerOrderPayments(db, 'order', payments, MIDDLE);
const say = (db: LocalDb, paidCents: number, askedAt: string) => {
  addOrder(db, 'order', { paidCents });
  markPaidCentsAskedAt(db, 'order', askedAt);
};

// Every case starts with 10 euros taken here.
it.each<[string, number, (db: LocalDb) => void]>([
  ['a payment the cloud has not heard of', 1000, () => {}],
  ['a payment on top of what the cloud says', 1500, (db) => say(db, 500, EARLY)],
  [
    'a payment the cloud counts already',
    1000,
    (db) => {
      markPaymentSynced(db, 'here', 'server', EARLY);
      say(db, 1000, MIDDLE);
    },
  ],
  [
    'a payment acknowledged after the cloud was asked',
    1500,
    (db) => {
      say(db, 500, EARLY);
      markPaymentSynced(db, 'here', 'server', MIDDLE);
    },
  ],
  [
    'a payment listed under the key of this till',
    1000,
    (db) => list(db, listedPayment('x', { idempotencyKey: 'here' })),
  ],
  [
    'a payment listed under the id of the cloud',
    1000,
    (db) => {
      markPaymentSynced(db, 'here', 'server', EARLY);
      list(db, listedPayment('server'));
    },
  ],
  [
    'vouchers, but no failed payment and no invoice to follow',
    1300,
    (db) =>
      list(
        db,
        listedPayment('a', { status: 'deferred', method: 'voucher', amountCents: 300 }),
        listedPayment('b', { status: 'deferred', method: 'fatturaASeguire' }),
        listedPayment('c', { status: 'failed' }),
      ),
  ],
  [
    'what another till took since the list was fetched',
    1700,
    (db) => {
      list(db);
      say(db, 700, LATE);
    },
  ],
  ['nothing that was refused and given up', 0, (db) => queuePayment(db, 'here', {}, 'discarded')],
])('counts %s: %i cents', (_what, cents, arrange) => {
  const db = newTillDb();
  addOrder(db, 'order');
  takePayment(db, 'here');
  arrange(db);
  expect(collectedCentsOf(db, 'order')).toBe(cents);
});

const LATER = { method: 'fatturaASeguire', status: 'deferred' } as const;

it.each<[string, (db: LocalDb) => void]>([
  ['taken here', (db) => takePayment(db, 'later', { method: 'fatturaASeguire' })],
  [
    'taken here, and told since with nothing paid',
    (db) => {
      takePayment(db, 'later', { method: 'fatturaASeguire' });
      markPaymentSynced(db, 'later', 'server', EARLY);
      say(db, 0, MIDDLE);
    },
  ],
  ['listed', (db) => list(db, listedPayment('later', LATER))],
  [
    'listed, and told since with nothing paid',
    (db) => {
      list(db, listedPayment('later', LATER));
      say(db, 0, LATE);
    },
  ],
])('asks nobody to pay what is invoiced later (%s), though no money has come in', (_how, arrange) => {
  const db = newTillDb();
  addOrder(db, 'order');
  arrange(db);
  expect([collectedCentsOf(db, 'order'), remainingCentsOf(db, 'order', 1200)]).toEqual([0, 200]);
});

it('never asks for less than nothing', () => {
  const db = newTillDb();
  takePayment(db, 'here');
  expect([remainingCentsOf(db, 'order', 1200), remainingCentsOf(db, 'order', 900)]).toEqual([200, 0]);
});
