import { beforeEach, describe, expect, it } from 'vitest';
import { openTillDb } from '../../db/open-till';
import type { LocalDb } from '../../local-db';
import { SETTING_KEYS } from '../../settings/setting-keys';
import { writeSetting } from '../../settings/settings';
import { readCustomers, readCustomersByTextNeedle } from './customers';
import { productDepartmentsFor } from './departments';
import { readCategoriesOfMenu } from './menus';
import { printersIDrive, printersInUse } from './printers';
import { readProducts, readProductsOfCategory } from './products';
import { iAmFiscalHub, readTerminals } from './tills';

let db: LocalDb;
beforeEach(() => void (db = openTillDb(':memory:')));

/** Rows as the file may hold them, also from an earlier till. */
function stored(kind: string, ...payloads: Record<string, unknown>[]): void {
  for (const [index, payload] of payloads.entries()) {
    db.run(`INSERT INTO catalog_entity VALUES (?, ?, 'here', ?, '')`, [
      kind,
      String(payload.id ?? index),
      JSON.stringify(payload),
    ]);
  }
}
const idsOf = (records: readonly { id: string }[]) => records.map(({ id }) => id);

it('reads what earlier tills stored without the newer fields', () => {
  stored('category', { id: 'old', menuId: 'm', position: 0 }, { id: 'new', menuIds: ['n', 'm'], position: 1 });
  stored('product', { id: 'p', placements: [] });
  stored('terminal', { id: 't', amountExchangeMode: 'fax' });
  expect(idsOf(readCategoriesOfMenu(db, 'here', 'm'))).toEqual(['old', 'new']);
  expect(readProducts(db, 'here')).toMatchObject([{ internalName: null, askPrice: null, askName: false }]);
  expect(readTerminals(db, 'here')).toMatchObject([
    { requireCardOutcome: true, amountExchangeMode: 'ecr17', autoOpenDrawer: true, cardCloudDevice: null },
  ]);
});

it('lists the products of a category by their first place in it', () => {
  const at = (...positions: number[]) => positions.map((position) => ({ categoryId: 'c', position }));
  stored(
    'product@takeaway',
    { id: 'a', placements: at(2, 0) },
    { id: 'b', placements: at(1) },
    { id: 'd', placements: [{ categoryId: 'other', position: 0 }] },
    { id: 'c', placements: at(1) },
  );
  expect(idsOf(readProductsOfCategory(db, 'here', 'c', 'takeaway'))).toEqual(['b', 'c', 'a']);
  expect(readProductsOfCategory(db, 'here', 'c')).toEqual([]);
});

it("splits a product's departments by role", () => {
  stored(
    'productDepartment',
    { productId: 'p', departmentId: 'oven', role: 'primary' },
    { productId: 'p', departmentId: 'bar', role: 'secondary' },
    { productId: 'p', departmentId: 'grill', role: 'primary' },
  );
  expect(productDepartmentsFor(db, 'here', 'p')).toEqual({
    primaryDepartmentIds: ['grill', 'oven'],
    secondaryDepartmentIds: ['bar'],
  });
  expect(productDepartmentsFor(db, 'here', 'other').primaryDepartmentIds).toEqual([]);
});

describe('printers', () => {
  it.each([
    { till: 'hub', mode: 'till', drives: ['free', 'own'] },
    { till: 'other', mode: 'till', drives: ["other's"] },
    { till: 'hub', mode: 'handheld', drives: [] },
  ])('the $till as a $mode drives $drives', ({ till, mode, drives }) => {
    stored('locationHub', { id: 'here', fiscalHubTerminalId: 'hub' });
    stored(
      'fiscalPrinter',
      { id: 'own', terminalId: 'hub', priority: 2 },
      { id: 'free', priority: 1 },
      { id: "other's", terminalId: 'other', priority: 0 },
    );
    writeSetting(db, SETTING_KEYS.deviceMode, mode);
    expect(idsOf(printersIDrive(db, 'here', till))).toEqual(drives);
    expect(iAmFiscalHub(db, 'here', till)).toBe(till === 'hub' && mode === 'till');
  });

  it.each([
    { routingKnown: false, terminalId: 'bar', used: ['p1', 'p2'] },
    { routingKnown: true, terminalId: 'bar', used: ['p2'] },
    { routingKnown: true, terminalId: 'new till', used: [] },
  ])('with routing known: $routingKnown, the $terminalId prints on $used', ({ routingKnown, terminalId, used }) => {
    const printers = [{ id: 'p1' }, { id: 'p2' }];
    const routes = [
      { terminalId: 'bar', printerId: 'p2' },
      { terminalId: 'hall', printerId: 'p1' },
    ];
    expect(idsOf(printersInUse({ printers, routes, terminalId, routingKnown }))).toEqual(used);
  });
});

describe('customers', () => {
  beforeEach(() => {
    stored(
      'customer',
      { id: 'a', companyName: ' ', firstName: 'Anna', lastName: 'Rossi' },
      { id: 'b', companyName: 'CAFFÈ ROMA', legalCity: 'Genova' },
      { id: 'c', companyName: 'Caffo', nickname: '100%' },
      { id: 'd' },
    );
  });

  it('come by name, those without one by id', () => {
    expect(idsOf(readCustomers(db, 'here'))).toEqual(['c', 'b', 'd', 'a']);
  });

  it.each([
    { needle: 'caffè', limit: 9, found: ['b'] },
    { needle: 'anna rossi', limit: 9, found: ['a'] },
    { needle: '0%', limit: 9, found: ['c'] },
    { needle: 'caff', limit: 1, found: ['b'] },
  ])('$needle finds $found', ({ needle, limit, found }) => {
    expect(idsOf(readCustomersByTextNeedle(db, 'here', needle, limit))).toEqual(found);
  });

  it('are found behind hundreds who only live in a street of that name, and by letters that SQLite folds otherwise', () => {
    const neighbours = Array.from({ length: 600 }, (_, n) => ({ id: `n${n}`, legalStreet: 'Via Alice' }));
    stored('customer', ...neighbours, { id: 'z', companyName: 'ALİ KEBAP' });
    expect(idsOf(readCustomersByTextNeedle(db, 'here', 'ali', 9))).toEqual(['z']);
  });
});
