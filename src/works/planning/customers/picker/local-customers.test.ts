import { expect, it } from 'vitest';
import { openTillDb } from '../../../../store/db/open-till';
import { customerAddressLine } from './address-texts';
import { localPickableCustomers } from './local-customers';

it('finds the customers that the device holds, with their own addresses', () => {
  const db = openTillDb(':memory:');
  const store = (kind: string, entity: { id: string; [field: string]: string | null }) =>
    db.run(`INSERT INTO catalog_entity VALUES (?, ?, 'porto', ?, '')`, [kind, entity.id, JSON.stringify(entity)]);
  const find = (query: string) => localPickableCustomers(db, 'porto', query);
  expect(find('')).toEqual([]);

  for (let count = 0; count < 40; count++) store('customer', { id: `c${count}`, companyName: `Z ${count + 10}` });
  store('customer', { id: 'x', companyName: 'Bar Caffè', vatNumber: 'IT01999990996' });
  store('customer', { id: 'y', nickname: 'Gino' });
  store('customer', { id: 'z', fiscalCode: 'RSSMRA' });
  const place = { label: 'Sede', street: 'Via Pré', houseNumber: null, city: 'Genova' };
  store('address', { id: 'b', customerId: 'x', ...place });
  store('address', { id: 'a', customerId: 'c1', ...place });

  expect([find(' ').length, find(' ')[0]!.id]).toEqual([30, 'x']);
  expect(find(' CAFFÈ ')).toEqual([{ id: 'x', displayName: 'Bar Caffè', addresses: [{ id: 'b', ...place }] }]);
  expect(['0199999', 'gino', 'rssmra'].map((query) => find(query)[0]?.displayName)).toEqual([
    'Bar Caffè',
    'Gino',
    'Cliente senza nome',
  ]);
});

it('shows the first address of a customer, and how many more there are', () => {
  const sturla = { street: 'Via del Tritone', houseNumber: '9', city: 'Genova' };
  const lineOf = (count: number) => customerAddressLine({ addresses: Array(count).fill(sturla) });
  expect([lineOf(0), lineOf(1), lineOf(3)]).toEqual([
    null,
    'Via del Tritone 9, Genova',
    'Via del Tritone 9, Genova · +2',
  ]);
});
