import { expect, it } from 'vitest';
import { openTillDb } from '../db/open-till';
import { hasLocationAccess, hasPermissionFor, readAccountPermissions } from './account-permissions';
import { asLocationId, asUserId } from './ids';

it.each([
  { stored: null, keys: null, access: true, mayOrder: false },
  { stored: '[]', keys: [], access: false, mayOrder: false },
  { stored: '{}', keys: [], access: false, mayOrder: false },
  { stored: '["order.write",1,"b"]', keys: ['order.write', 'b'], access: true, mayOrder: true },
])('an account stored with $stored: access $access, orders $mayOrder', ({ stored, keys, access, mayOrder }) => {
  const db = openTillDb(':memory:');
  const [here, anna] = [asLocationId('here'), asUserId('anna')];
  if (stored) db.run(`INSERT INTO till_account_permission VALUES ('anna', 'here', ?, '')`, [stored]);
  expect(readAccountPermissions(db, here, anna)).toEqual(keys);
  expect(hasLocationAccess(db, here, anna)).toBe(access);
  expect(hasPermissionFor(db, here, anna, 'order.write')).toBe(mayOrder);
});
