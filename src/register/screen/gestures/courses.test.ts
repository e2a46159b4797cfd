import { expect, it, vi } from 'vitest';
import { openTillDb } from '../../../store/db/open-till';
import { addItem, addOrder } from '../../../store/orders/order-fixtures';
import { openRegister } from '../register-fixture';
import { removeCourse } from './courses';

const manager = vi.hoisted(() => ({ says: async () => 'manager' }));
vi.mock('../../../accounts/authorize/authorize', () => ({ authorize: () => manager.says() }));

it('keeps a course in which a colleague’s dish arrives while a manager approves that it goes', async () => {
  const db = openTillDb(':memory:');
  addOrder(db, 'order');
  addItem(db, 'order', 'seconds', { type: 'course', name: 'Segue', unitPriceCents: 0, sortIndex: 1 });
  addItem(db, 'order', 'fish', { name: 'fish', status: 'fired', sortIndex: 2 });
  const { page, lines } = openRegister('order', db);
  manager.says = async () => {
    addItem(db, 'order', 'pizza', { name: 'pizza', sortIndex: 3 });
    return 'manager';
  };
  await removeCourse(page, 'seconds');
  expect(lines()).toHaveLength(3);
  manager.says = async () => 'manager';
  await removeCourse(page, 'seconds');
  expect(lines()).toEqual([]);
});
