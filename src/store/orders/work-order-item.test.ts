import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from './order-fixtures';
import { readItem, readItems, removeItem, removeItemsAbsentFrom } from './work-order-item';

function orderWithModifiers() {
  const db = newTillDb();
  addOrder(db, 'order');
  addItem(db, 'order', 'water', { sortIndex: 1 });
  addItem(db, 'order', 'pizza', { primaryDepartmentIds: ['oven'] });
  addItem(db, 'order', 'buffalo', { parentId: 'pizza' });
  addItem(db, 'order', 'no-basil', { parentId: 'pizza', sortIndex: 1 });
  return db;
}

it('deletes a dish with its modifiers, and keeps their rows', () => {
  const db = orderWithModifiers();
  removeItem(db, 'pizza');
  expect(readItems(db, 'order').map(({ id, status }) => `${id} ${status}`)).toEqual([
    'buffalo deleted',
    'pizza deleted',
    'no-basil deleted',
    'water new',
  ]);
});

it('drops the rows that the cloud no longer lists', () => {
  const db = orderWithModifiers();
  expect(removeItemsAbsentFrom(db, 'order', ['water', 'pizza'])).toBe(2);
  expect(readItems(db, 'order').map(({ id }) => id)).toEqual(['pizza', 'water']);
  expect(removeItemsAbsentFrom(db, 'order', [])).toBe(2);
  expect(readItems(db, 'order')).toEqual([]);
});

it.each([
  ['type', 'dessert', 'Column "type" holds an unknown member: dessert'],
  ['status', 'eaten', 'Column "status" holds an unknown member: eaten'],
  ['primary_department_ids', '[1,2]', 'Column "primary_department_ids" is not a JSON array of strings: [1,2]'],
])('refuses to work with a line whose %s is broken', (column, value, message) => {
  const db = orderWithModifiers();
  db.run(`UPDATE work_order_item SET ${column} = ? WHERE id = 'pizza'`, [value]);
  expect(() => readItems(db, 'order')).toThrow(message);
});

it('reads a line from before the kitchen had departments', () => {
  const db = orderWithModifiers();
  expect(readItem(db, 'pizza')).toMatchObject({ primaryDepartmentIds: ['oven'] });
  db.run('UPDATE work_order_item SET primary_department_ids = NULL');
  expect(readItem(db, 'pizza')).toMatchObject({ primaryDepartmentIds: [] });
});
