import { expect, it, vi } from 'vitest';
import type { LocalDb } from '../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { queuePayment } from '../../store/payments/payment-fixtures';
import { queuedInLane } from '../../sync/outbox/queue/outbox-queries';
import {
  checkoutPrebillAction,
  checkoutPrebillArms,
  canDiscardOrder,
  PREBILL_DISCARD_GONE_REASON,
  PREBILL_DISCARD_PAID_REASON,
  prebillActionFor,
  printPrebillAndDiscard,
} from './pre-bill-actions';

it.each([
  [undefined, 'print', null, false, 'print', 'print'],
  ['ticket', 'print', null, false, 'print', 'print'],
  ['discard', 'discard', null, false, 'discard', 'discard'],
  ['combined', 'print', 'askDiscard', true, 'print', 'discard'],
] as const)('mode %s: tap %s, long press %s', (mode, tap, longPress, arms, unarmed, armed) => {
  expect(prebillActionFor(mode, 'tap')).toBe(tap);
  expect(prebillActionFor(mode, 'longPress')).toBe(longPress);
  expect(checkoutPrebillArms(mode)).toBe(arms);
  expect(checkoutPrebillAction(mode, false)).toBe(unarmed);
  expect(checkoutPrebillAction(mode, true)).toBe(armed);
});

function openOrder(): LocalDb {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'pizza');
  return db;
}

const charge = (db: LocalDb, state: string) =>
  db.run(
    `INSERT INTO card_tx (id, pos_id, kind, order_id, amount_cents, state, started_at, updated_at)
      VALUES ('charge', 'pos', 'payment', 'order', 850, ?, '', '')`,
    [state],
  );

it.each<[string, boolean, (db: LocalDb) => void]>([
  ['that nobody paid', true, () => {}],
  ['whose card was declined', true, (db) => charge(db, 'declined')],
  ['whose card may have been charged', false, (db) => charge(db, 'unknown')],
  ['with a payment on its way to the cloud', false, (db) => queuePayment(db, 'payment')],
  ['of which the cloud says only how much was paid', false, (db) => addOrder(db, 'order', { paidCents: 100 })],
])('an order %s can be discarded: %s', (_order, can, happens) => {
  const db = openOrder();
  happens(db);
  expect(canDiscardOrder(db, 'order')).toBe(can);
});

it.each<[string, string | null, object, (db: LocalDb) => void]>([
  ['nothing happens', 'manager', { kind: 'discarded' }, () => {}],
  ['nobody approves', null, { kind: 'unauthorized' }, () => {}],
  ['a guest pays', 'manager', { kind: 'refused', reason: PREBILL_DISCARD_PAID_REASON }, (db) => queuePayment(db, 'p')],
  [
    'the order is closed',
    'manager',
    { kind: 'refused', reason: PREBILL_DISCARD_GONE_REASON },
    (db) => addOrder(db, 'order', { status: 'closed' }),
  ],
])(
  'gives up an order after its pre-bill, unless while the manager is asked %s',
  async (_, signer, outcome, happens) => {
    const db = openOrder();
    const printed: string[] = [];
    const authorize = async () => {
      happens(db);
      return signer;
    };
    const printPreBill = (orderId: string) => void printed.push(orderId);
    expect(await printPrebillAndDiscard({ db, orderId: 'order', printPreBill, authorize })).toEqual(outcome);
    const isDiscarded = 'kind' in outcome && outcome.kind === 'discarded';
    expect(printed).toEqual(isDiscarded ? ['order'] : []);
    expect(readOrder(db, 'order')?.status === 'discarded').toBe(isDiscarded);
    const discards = queuedInLane(db, 'order').filter(({ kind }) => kind === 'discardOrder');
    expect(discards).toMatchObject(isDiscarded ? [{ signerUserId: 'manager' }] : []);
  },
);

it('asks again when something is ordered while the manager makes up their mind', async () => {
  const db = openOrder();
  const authorize = vi.fn(async () => {
    if (authorize.mock.calls.length === 1) addItem(db, 'order', 'champagne');
    return 'manager';
  });
  const outcome = await printPrebillAndDiscard({ db, orderId: 'order', printPreBill() {}, authorize });
  expect([outcome.kind, authorize.mock.calls.length]).toEqual(['discarded', 2]);
});

it('keeps the order open when the pre-bill does not come out', async () => {
  const db = openOrder();
  const printPreBill = () => {
    throw new Error('manca la carta');
  };
  const attempt = printPrebillAndDiscard({ db, orderId: 'order', printPreBill, authorize: async () => 'manager' });
  await expect(attempt).rejects.toThrow('manca la carta');
  expect(readOrder(db, 'order')?.status).toBe('open');
});
