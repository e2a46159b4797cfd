import { expect, it } from 'vitest';
import { downloadContacts, downloadCustomers } from '../../store/customers/customer-fixtures';
import { readCustomer, upsertLocalCustomerFields } from '../../store/customers/customers';
import { newTillDb } from '../../store/orders/order-fixtures';
import { rememberCustomerRename } from '../../sync/cloud-ids/customer-renames';
import { customerIdentifier } from './customer-identifier';
import { browseCustomers } from './listed-customers';

const HERE = 'trattoria';

it('tells customers apart by the surest thing it knows', () => {
  const db = newTillDb();
  downloadCustomers(
    db,
    { id: 'company', vatNumber: 'IT01784500991', pecEmail: 'bar@pec.it' },
    { id: 'regular', pecEmail: 'regular@pec.it' },
    { id: 'writer' },
    { id: 'office', pecEmail: 'office@pec.it' },
    { id: 'stranger' },
  );
  downloadContacts(
    db,
    { id: '1', customerId: 'company', phone: '010 1' },
    { id: '2', customerId: 'regular', email: 'regular@example.it' },
    { id: '3', customerId: 'regular', phone: '010 2' },
    { id: '4', customerId: 'writer', email: 'writer@example.it' },
  );
  const identifierOf = (id: string) => customerIdentifier(db, readCustomer(db, HERE, id)!);
  expect(['company', 'regular', 'writer', 'office', 'stranger'].map(identifierOf)).toEqual([
    'P. IVA IT01784500991',
    '010 2',
    'writer@example.it',
    'office@pec.it',
    null,
  ]);
});

it('keeps whoever was just made before all others, also once the cloud knows them by another name', () => {
  const db = newTillDb();
  downloadCustomers(db, { id: 'a', companyName: 'Alfa' }, { id: 'b', companyName: 'Beta' });
  const zeta = { locationId: HERE, origin: 'device', kind: 'fiscal', fields: { companyName: 'Zeta' } } as const;
  upsertLocalCustomerFields(db, { ...zeta, id: 'made here' });
  const shown = (limit: number) => browseCustomers(db, HERE, limit, 'made here').rows.map(({ id }) => id);
  expect([shown(2), shown(3)]).toEqual([
    ['made here', 'a', 'b'],
    ['made here', 'a', 'b'],
  ]);

  db.run('DELETE FROM local_customer');
  upsertLocalCustomerFields(db, { ...zeta, id: 'cloud' });
  rememberCustomerRename('made here', 'cloud');
  expect(shown(3)).toEqual(['cloud', 'a', 'b']);
});
