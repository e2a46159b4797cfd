import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readItems } from '../../store/orders/work-order-item';
import { takePayment } from '../../store/payments/payment-fixtures';
import { moneyStatusOf, summaryPaymentText } from './finished-order';
import { orderSummaryLines } from './order-summary-lines';

it('shows what was ordered, without courses and empty covers, and the discounts as one', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'covers', { type: 'cover', quantity: 0 });
  addItem(db, 'order', 'off', { type: 'discount', unitPriceCents: -100, sortIndex: 1 });
  addItem(db, 'order', 'more off', { type: 'discount', unitPriceCents: -50, sortIndex: 2 });
  addItem(db, 'order', 'course', { type: 'course', sortIndex: 3 });
  addItem(db, 'order', 'dish', { quantity: 2, note: 'ben cotta', sortIndex: 4 });
  addItem(db, 'order', 'choice', { parentId: 'dish', name: 'Rucola', unitPriceCents: 100, quantity: 2 });
  expect(orderSummaryLines(readItems(db, 'order'))).toEqual([
    { key: 'dish', qty: '2', name: 'Margherita', details: ['Rucola', 'ben cotta'], amount: '€ 19,00' },
    { key: 'discount', qty: '', name: 'Sconto', amount: '−€ 1,50', muted: true },
  ]);
});

it.each([
  ['canceled', null, false, 'Nessun pagamento'],
  ['closed', null, false, 'Carico il pagamento…'],
  ['closed', null, true, 'Pagamento: serve la rete'],
  ['closed', [], false, 'Nessun pagamento registrato'],
  ['closed', ['Contanti', 'Carta di credito', 'Contanti'], false, 'Pagato con contanti e carta di credito'],
] as const)('says of a %s order paid with %o: %s %s', (status, methods, failed, text) => {
  expect(summaryPaymentText({ status, methods, failed })).toBe(text);
});

it('doesn’t say that nobody has paid when an order was canceled after somebody had', () => {
  const db = newTillDb();
  addOrder(db, 'order', { status: 'canceled' });
  expect(moneyStatusOf(db, 'order', 'canceled')).toBe('canceled');
  takePayment(db, 'cash');
  expect(moneyStatusOf(db, 'order', 'canceled')).toBe('closed');
});
