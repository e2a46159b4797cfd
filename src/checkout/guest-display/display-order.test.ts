import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readItems } from '../../store/orders/work-order-item';
import { toDisplayOrder } from './display-order';

it('lets the guests read what they pay for, line by line', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'second course', { type: 'course', unitPriceCents: 0 });
  addItem(db, 'order', 'cover', { type: 'cover', quantity: 0, unitPriceCents: 200 });
  expect(toDisplayOrder(readItems(db, 'order'))).toBeNull();

  addItem(db, 'order', 'toast', { name: 'Toast', quantity: 2, unitPriceCents: 350 });
  addItem(db, 'order', 'cheese', { parentId: 'toast', name: 'Formaggio', quantity: 2, unitPriceCents: 50 });
  addItem(db, 'order', 'ham', { parentId: 'toast', name: 'Cotto', unitPriceCents: 90, status: 'deleted' });
  addItem(db, 'order', 'friends', { type: 'discount', unitPriceCents: -100 });
  addItem(db, 'order', 'coupon', { type: 'discount', unitPriceCents: -50 });
  addItem(db, 'order', 'water', { name: 'Acqua', unitPriceCents: 200 });
  expect(toDisplayOrder(readItems(db, 'order'))?.lines).toEqual([
    { key: 'toast', quantity: 2, name: 'Toast', details: ['Formaggio'], amountCents: 800 },
    { key: 'water', quantity: 1, name: 'Acqua', details: [], amountCents: 200 },
    { key: 'discount', quantity: null, name: 'Sconto', details: [], amountCents: -150 },
  ]);
});
