import { expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { addItem, addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { onlineOrderBadges } from './row-look';
import { readChannelOrders } from './read-channel-orders';

it('keeps an order on the list of which a line can’t be read, and doesn’t take it for paid', () => {
  vi.spyOn(log, 'error').mockReturnValue();
  const db = newTillDb();
  for (const id of ['odd', 'sound']) {
    addOrder(db, id, { tableId: null, channel: 'delivery', origin: 'online' });
    addItem(db, id, `dish of ${id}`);
  }
  db.run(`UPDATE work_order_item SET type = 'deposit' WHERE order_id = 'odd'`);
  const rows = readChannelOrders(db, 'trattoria', 'delivery');
  expect(rows.map(({ id, totalCents }) => [id, totalCents])).toEqual([
    ['odd', 850],
    ['sound', 850],
  ]);
  expect(rows.map(onlineOrderBadges)).toEqual([{ paid: false }, { paid: false }]);
});
