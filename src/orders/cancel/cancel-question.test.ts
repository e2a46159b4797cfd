import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { doCancelOrder } from '../../sync/gestures/order/order-life';
import { askedAgain, cancelBlock, cancelQuestion } from './cancel-question';

it('takes no answer about a bill that has grown since the question', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'wine', { unitPriceCents: 500 });
  const asked = cancelQuestion(db, { id: 'order', title: 'T4' });
  expect(askedAgain(db, asked)).toBeNull();

  addItem(db, 'order', 'fish', { unitPriceCents: 5400, status: 'fired', primaryDepartmentIds: ['kitchen'] });
  const again = askedAgain(db, asked)!;
  expect(again).toMatchObject({ target: { title: 'T4' }, totalCents: 5900, isAgain: true, isInKitchen: true });
  expect(askedAgain(db, again)).toBeNull();
});

it.each([
  ['may have been charged', 'unknown', false],
  ['is being charged', 'sent', false],
  ['was charged, and nobody has recorded it', 'approved', false],
  ['was declined', 'declined', true],
])('an order whose card %s can be canceled: %s, %s', (_what, state, can) => {
  const db = newTillDb();
  addOrder(db, 'order');
  db.run(
    `INSERT INTO card_tx (id, pos_id, kind, order_id, amount_cents, state, started_at, updated_at)
      VALUES ('charge', 'pos', 'payment', 'order', 850, ?, '', '')`,
    [state],
  );
  const isFree = () => cancelBlock(cancelQuestion(db, { id: 'order', title: 'T4' })) === undefined;
  expect(isFree()).toBe(can);
  if (can) return;
  expect(() => doCancelOrder(db, 'order')).toThrow('may have paid');
  // Somebody has given the money back at the terminal.
  db.run(`UPDATE card_tx SET record_dismissed_at = ''`);
  expect(isFree()).toBe(true);
  doCancelOrder(db, 'order');
  expect(readOrder(db, 'order')?.status).toBe('canceled');
});
