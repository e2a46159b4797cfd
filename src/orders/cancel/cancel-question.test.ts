import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { askedAgain, cancelQuestion } from './cancel-question';

it('takes no answer about a bill that has grown since the question', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'wine', { unitPriceCents: 500 });
  const asked = cancelQuestion(db, { id: 'order', title: 'T4' });
  expect(askedAgain(db, asked)).toBeNull();

  addItem(db, 'order', 'fish', { unitPriceCents: 5400 });
  const again = askedAgain(db, asked)!;
  expect(again).toMatchObject({ target: { title: 'T4' }, totalCents: 5900, isAgain: true });
  expect(askedAgain(db, again)).toBeNull();
});
