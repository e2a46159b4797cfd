import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { openOrderFigures } from './order-figures';

it.each([
  ['that no till can add up', 'unit_price_cents = 999999999, quantity = 999999999', 0],
  ['of a kind that this till does not know', `type = 'deposit'`, 850],
])('keeps the floor open around an order with a line %s', (_what, change, totalCents) => {
  const db = newTillDb();
  for (const id of ['odd', 'sound']) {
    addOrder(db, id);
    addItem(db, id, `dish of ${id}`);
  }
  db.run(`UPDATE work_order_item SET ${change} WHERE order_id = 'odd'`);
  const figures = openOrderFigures(db, 'trattoria');
  expect(['odd', 'sound'].map((id) => figures.get(id)!.totalCents)).toEqual([totalCents, 850]);
});
