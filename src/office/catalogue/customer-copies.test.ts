import { expect, it } from 'vitest';
import { downloadContacts } from '../../store/customers/customer-fixtures';
import { openTillDb } from '../../store/db/open-till';
import { readContactsByPhoneNeedle } from './customer-copies';

it('finds a contact by its number however it was typed', () => {
  const db = openTillDb(':memory:');
  downloadContacts(db, { id: 'x', phone: '+39 347-12.34.567' }, { id: 'y' }, { id: 'z', phone: '010 347' });
  expect(readContactsByPhoneNeedle(db, 'trattoria', '3471234567').map(({ id }) => id)).toEqual(['x']);
});
