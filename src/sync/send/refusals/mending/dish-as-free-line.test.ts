import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../../../../store/orders/order-fixtures';
import { queued } from '../../../outbox/queue/outbox-fixture';
import { readCommand } from '../../../outbox/queue/outbox-queries';
import { dishAsFreeLine } from './dish-as-free-line';

it('calls a dish as the guest’s receipt does, at the price and VAT of the option that it is sold by', () => {
  const db = newTillDb();
  addOrder(db, 'order');
  const line = { quantity: 2, vatRateBasisPoints: 0 };
  addItem(db, 'order', 'beer', { ...line, name: 'Birra alla spina', unitPriceCents: 0 });
  const option = { ...line, parentId: 'beer' };
  addItem(db, 'order', 'lemon', { ...option, name: 'Limone', unitPriceCents: 50, vatRateBasisPoints: 1000 });
  addItem(db, 'order', 'medium', { ...option, name: 'Media', unitPriceCents: 550, vatRateBasisPoints: 2200 });
  const id = queued(db, 'order', { kind: 'addOrderItem', variables: { id: 'beer', locationId: 'here' } });
  expect(dishAsFreeLine(db, readCommand(db, id)!)).toMatchObject({
    name: 'Birra alla spina Media (Limone)',
    unitPriceCents: 600,
    quantity: 2,
    vatRate: 2200,
  });
});
