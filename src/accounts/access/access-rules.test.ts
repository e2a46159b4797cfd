import { describe, expect, it } from 'vitest';
import type { PermissionKey } from '../../domain/permission-keys';
import type { AccessRecord, BusinessAccess } from './business-access';
import { canUseTill, firstPhaseAfterLogin, sameAccess } from './till-access';
import { WORK_MENU_CLOSED, goToWorkLabel, workMenuOf } from './work-menu';

const access = (permissions: string, known?: string): AccessRecord => ({
  permissions: permissions.split(' ') as PermissionKey[],
  knownKeys: known === undefined ? null : new Set(known.split(' ')),
});
const inBusiness = (record: AccessRecord, businessCount = 1): BusinessAccess => ({
  businessId: 'levante',
  businessCount,
  access: record,
});

const WAITER = 'device.read order.read order.write';
const DOORS = 'till.floor till.counter till.takeaway till.delivery till.orders';

it.each([
  [access(WAITER), true],
  [access('device.read order.read'), false],
  [access(WAITER, 'till.hub'), true],
  [access(WAITER, DOORS), false],
  [access(`${WAITER} till.orders`, DOORS), true],
  [access(`${WAITER} till.hub`, DOORS), false],
])('%o may use the till: %s', (record, usable) => {
  expect(canUseTill(record)).toBe(usable);
  expect(firstPhaseAfterLogin(inBusiness(record))).toBe(usable ? 'session' : 'app');
  expect(firstPhaseAfterLogin(inBusiness(record, 2))).toBe('session');
});

it.each([
  ['a b', 'b a', true],
  ['a', 'a a', false],
  ['a b', 'a c', false],
])('what %s and %s may do is the same: %s', (a, b, same) => {
  expect(sameAccess(access(a), access(b, 'any'))).toBe(same);
});

describe('the works area', () => {
  it.each([
    ['order.read', WORK_MENU_CLOSED, 'Vai a interventi'],
    ['tasks.read', { open: true, label: 'Mansionario', checklists: false }, 'Vai al mansionario'],
    ['tasks.self work.read tasks.write', { open: true, label: 'Interventi', checklists: true }, 'Vai a interventi'],
    ['tasks.write', { open: false, label: 'Interventi', checklists: true }, 'Vai a interventi'],
  ])('of somebody who holds %s', (permissions, menu, button) => {
    expect(workMenuOf(access(permissions))).toEqual(menu);
    expect(goToWorkLabel(menu.label)).toBe(button);
  });
});
