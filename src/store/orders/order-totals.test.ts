import { expect, it } from 'vitest';
import { allocateOrderDiscount } from '../../domain/order-lines/order-discount';
import { addItem, addOrder, newTillDb } from './order-fixtures';
import { orderTotals, toDiscountBaseLine } from './order-totals';
import { readItems } from './work-order-item';

it('adds an order up from its rows, and spares its gift cards from a discount', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'pizza', { quantity: 2 });
  addItem(db, 'order', 'buffalo', { parentId: 'pizza', quantity: 2, unitPriceCents: 150 });
  addItem(db, 'order', 'sent back', { status: 'deleted' });
  addItem(db, 'order', 'gift card', { type: 'gift_card', unitPriceCents: 5000, vatRateBasisPoints: 0 });
  expect(orderTotals(db, 'order')).toEqual({ subtotalCents: 2000, totalCents: 7000 });

  const live = readItems(db, 'order').filter(({ status }) => status !== 'deleted');
  const request = { kind: 'percent', percentBasisPoints: 1000 } as const;
  expect(allocateOrderDiscount({ orderLines: live.map(toDiscountBaseLine), request })).toEqual({
    ok: true,
    totalCents: 200n,
    shares: [{ vatRate: 10, amountCents: 200n }],
  });
});
