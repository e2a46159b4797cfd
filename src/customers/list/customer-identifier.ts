import { readContactsOfCustomer } from '../../store/customers/contacts';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';

/** What tells a customer from others of the same name. */
export function customerIdentifier(
  db: LocalDb,
  { id, locationId, vatNumber, pecEmail }: CustomerRecord,
): string | null {
  if (vatNumber) return `P. IVA ${vatNumber}`;
  const contacts = readContactsOfCustomer(db, locationId, id);
  const first = (field: 'email' | 'phone') => contacts.map((contact) => contact[field]).find(Boolean);
  return first('phone') ?? first('email') ?? (pecEmail || null);
}
