import { expect, it } from 'vitest';
import { addItem, addOrder, newTillDb } from '../store/orders/order-fixtures';
import { readOrder } from '../store/orders/work-order';
import { oldHeadNotice } from './on-sheet';

it.each([
  ['name', { customerName: 'Ugo' }, 'fired', true],
  ['time', { scheduledAt: null }, 'fired', true],
  ['address', { deliveryHouseNumber: '2' }, 'fired', true],
  ['note for the courier', { deliveryNotes: 'Terzo piano' }, 'fired', false],
  ['name, before anything is sent', { customerName: 'Ugo' }, 'new', false],
] as const)('tells whoever changes what a sheet says in the kitchen: %s', (_what, change, status, isTold) => {
  const db = newTillDb();
  addOrder(db, 'order', { channel: 'delivery', customerName: 'Sofia', scheduledAt: '2026-03-07T18:00:00.000Z' });
  addItem(db, 'order', 'pizza', { status, primaryDepartmentIds: ['kitchen'] });
  const before = readOrder(db, 'order')!;
  expect(oldHeadNotice(db, before, { ...before, ...change }) !== null).toBe(isTold);
});
