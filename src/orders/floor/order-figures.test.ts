import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { OrderFigures } from './order-figures';

it.each([
  ['that no till can add up', 'unit_price_cents = 999999999, quantity = 999999999'],
  ['of a kind that this till does not know', `type = 'deposit'`],
])('keeps the floor open around an order with a line %s', (_what, change) => {
  vi.spyOn(log, 'error').mockReturnValue();
  const db = newTillDb();
  for (const id of ['odd', 'sound']) {
    addOrder(db, id);
    addItem(db, id, `dish of ${id}`);
  }
  db.run(`UPDATE work_order_item SET ${change} WHERE order_id = 'odd'`);
  const figures = new OrderFigures(db);
  expect(['odd', 'sound'].map((id) => figures.of(id).totalCents)).toEqual([0, 850]);
});
