import { beforeEach, expect, it } from 'vitest';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../../store/local-db';
import { addItem, addOrder, newTillDb } from '../../../store/orders/order-fixtures';
import { readItem, readItems } from '../../../store/orders/work-order-item';
import { queuedGestures } from '../gesture-fixtures';
import { doAddOrderItem } from './add-item';
import type { LineGesture } from './line-gesture';

const PIZZA: LineGesture = {
  orderId: 'order',
  productId: 'pizza',
  name: 'Pizza',
  unitPriceCents: 800,
  vatRateBasisPoints: 1000,
  quantity: 2,
};
const BEER = { optionId: 'with-beer', productId: 'beer', name: 'Birra', unitPriceCents: 300, vatRateBasisPoints: 2200 };

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  addOrder(db, 'order');
});

const modifiersOf = (dishId: string) => readItems(db, 'order').filter((line) => line.parentId === dishId);

it('adds a dish with its modifiers, for the kitchen departments that prepare them', () => {
  const link = (id: string, productId: string, role: 'primary' | 'secondary') => ({
    id,
    payload: { id, productId, departmentId: `dep-${id}`, role },
  });
  replaceCatalog(
    db,
    'productDepartment',
    'trattoria',
    [link('oven', 'pizza', 'primary'), link('bar', 'beer', 'secondary')],
    '',
  );
  const id = doAddOrderItem(db, { ...PIZZA, modifiers: [BEER] });
  expect(readItem(db, id)).toMatchObject({
    quantity: 2,
    primaryDepartmentIds: ['dep-oven'],
    secondaryDepartmentIds: [],
  });
  expect(modifiersOf(id)).toMatchObject([{ name: 'Birra', quantity: 2, secondaryDepartmentIds: ['dep-bar'] }]);
  expect(queuedGestures(db, 'order')).toEqual([
    {
      kind: 'addOrderItem',
      id,
      locationId: 'trattoria',
      orderId: 'order',
      productId: 'pizza',
      quantity: 2,
      modifierOptionIds: ['with-beer'],
    },
  ]);
});

it.each([
  { parentHasOwnPrice: undefined, vatRateBasisPoints: 1000 },
  { parentHasOwnPrice: false, vatRateBasisPoints: 2200 },
])('taxes a modifier at $vatRateBasisPoints when parentHasOwnPrice is $parentHasOwnPrice', (facts) => {
  const { vatRateBasisPoints, parentHasOwnPrice } = facts;
  const id = doAddOrderItem(db, { ...PIZZA, modifiers: [BEER], parentHasOwnPrice });
  expect(modifiersOf(id)).toMatchObject([{ vatRateBasisPoints }]);
});

it('tells the cloud only the price, rate and name that were set at the till', () => {
  doAddOrderItem(db, { ...PIZZA, till: { price: true } });
  doAddOrderItem(db, { ...PIZZA, till: { vatRate: true, name: true } });
  const [priced, named] = queuedGestures(db, 'order').map((command) => Object.keys(command));
  expect(priced).toContain('unitPriceCents');
  expect(priced).not.toContain('name');
  expect(named).toEqual(expect.arrayContaining(['vatRate', 'name']));
  expect(named).not.toContain('unitPriceCents');
});

it.each([
  { course: 'first', places: ['first 0', 'starter 1', 'gone 2', 'added 3', 'second 4', 'main 5'] },
  { course: 'second', places: ['first 1', 'starter 2', 'gone 3', 'second 4', 'main 5', 'added 6'] },
  { course: 'removed marker', places: ['first 1', 'starter 2', 'gone 3', 'second 4', 'main 5', 'added 6'] },
])('places a dish at the end of its course: $course', ({ course, places }) => {
  addItem(db, 'order', 'first', { type: 'course', sortIndex: 1 });
  addItem(db, 'order', 'starter', { sortIndex: 2 });
  addItem(db, 'order', 'gone', { sortIndex: 3, status: 'deleted' });
  addItem(db, 'order', 'second', { type: 'course', sortIndex: 4 });
  addItem(db, 'order', 'main', { sortIndex: 5 });
  const added = doAddOrderItem(db, { ...PIZZA, courseItemId: course, modifiers: [BEER] });
  const lines = readItems(db, 'order').filter((line) => line.parentId === null);
  expect(lines.map(({ id, sortIndex }) => `${id === added ? 'added' : id} ${sortIndex}`)).toEqual(places);
  expect(queuedGestures(db, 'order')).toMatchObject([{ courseItemId: course }]);
});
