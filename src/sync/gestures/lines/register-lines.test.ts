import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItems } from '../../../store/orders/work-order-item';
import { arrangeForDrag, buildOrderLines } from './register-lines';

it('shows an order as the operator reads it, its discounts in one line', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  const rows = [
    ['fee', { type: 'delivery_fee' }],
    ['discount 1', { type: 'discount', unitPriceCents: -300 }],
    ['nobody', { type: 'cover', quantity: 0 }],
    ['covers', { type: 'cover', quantity: 2 }],
    ['pizza', {}],
    ['removed', { status: 'deleted' }],
    ['discount 2', { type: 'discount', unitPriceCents: -100, quantity: 2 }],
    ['removed discount', { type: 'discount', status: 'deleted' }],
    ['course', { type: 'course' }],
  ] as const;
  rows.forEach(([id, facts], sortIndex) => addItem(db, 'order', id, { ...facts, sortIndex }));
  addItem(db, 'order', 'bufala', { parentId: 'pizza' });
  addItem(db, 'order', 'removed modifier', { parentId: 'pizza', status: 'deleted' });
  addItem(db, 'order', 'of a removed dish', { parentId: 'removed' });

  const lines = buildOrderLines(readItems(db, 'order'));
  const { leading, sortable, trailing, discount } = arrangeForDrag(lines);
  const show = (line: (typeof leading)[number]) => [line.id, ...line.modifiers.map((modifier) => modifier.id)];
  expect([leading, sortable, trailing].map((part) => part.map(show))).toEqual([
    [['covers']],
    [['pizza', 'bufala'], ['course']],
    [['fee']],
  ]);
  expect(discount).toEqual({
    kind: 'discount',
    signedAmountCents: -500,
    itemIds: ['discount 1', 'discount 2'],
    lineCount: 2,
  });
  expect(lines.at(-1)).toBe(discount);
});
