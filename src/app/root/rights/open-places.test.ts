import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTillDb } from '../../../store/db/open-till';
import type { LocalDb } from '../../../store/local-db';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import type { RouteName } from '../../../ui/routes/route-params';
import { closedPlaces, openPlaces, placeOf } from './open-places';

const WAITER = ['order.read', 'till.orders', 'customer.read', 'workSelf.read'];

let db: LocalDb;
beforeEach(() => {
  db = openTillDb(':memory:');
});
afterEach(() => db.close());

const placesWith = (permissions: readonly string[]) => {
  writeActivePermissions(db, 'porto', permissions as never[], '2026-03-07T20:00:00.000Z');
  return openPlaces(db, 'porto');
};

it.each<[without: string, pages: RouteName[]]>([
  ['customer.read', ['Customers']],
  ['workSelf.read', ['Work', 'WorkDetail', 'WorkCompile']],
  ['order.read', ['Orders', 'OrderSummary', 'Register']],
  ['something else', []],
])('whoever loses %s while they work loses no page but its own', (without, pages) => {
  const before = placesWith(WAITER);
  const now = placesWith(WAITER.filter((key) => key !== without));
  const closed = closedPlaces(before, new Set(), now);
  const opened: RouteName[] = ['Home', 'Customers', 'Customer', 'Work', 'WorkDetail', 'WorkCompile', 'Hub'];
  const orders: RouteName[] = ['Orders', 'OrderSummary', 'Register'];
  expect([...opened, ...orders].filter((page) => closed.has(placeOf(page)!))).toEqual(pages);
  expect(closedPlaces(now, closed, placesWith(WAITER)).size).toBe(0);
});
