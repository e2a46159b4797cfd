import { expect, it } from 'vitest';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { chargedGuest } from './charged-guest';

it.each([
  [{ tableId: 't4' }, 'Tavolo 4'],
  [{ tableId: 't4', displayNumber: '12' }, 'Tavolo 4 · Ordine #12'],
  [{ customerName: 'Giulia Parodi' }, 'Giulia Parodi'],
  [{}, 'Ordine al banco'],
])('the guest of an order with %o is "%s"', (facts, guest) => {
  const db = newTillDb();
  replaceCatalog(db, 'table', 'trattoria', [{ id: 't4', payload: { id: 't4', name: '4', sortOrder: 1 } as never }], '');
  addOrder(db, 'order', { locationId: 'trattoria', ...facts });
  expect(chargedGuest(db, 'order')).toBe(guest);
});
