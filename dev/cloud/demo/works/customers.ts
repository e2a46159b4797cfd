import { NO_FIELDS } from '../../customers/customer';
import type { AddressRecord, ContactRecord, CustomerRecord } from '../../customers/records';

interface Served extends Partial<CustomerRecord> {
  phone: string;
  email?: string;
  doors: readonly (readonly [street: string, houseNumber: string, postalCode: string, label?: string])[];
}

/** Bars and homes where something of the house's stands. Most were only ever written down on site. */
const SERVED: Readonly<Record<string, Served>> = {
  'bar-sport': {
    companyName: 'Bar Sport',
    phone: '0105550201',
    email: 'barsport@posta.test',
    doors: [['Via San Vincenzo', '44', '16121']],
  },
  'circolo-nautico': {
    kind: 'fiscal',
    companyName: 'Circolo Nautico Sturla',
    vatNumber: 'IT01999990996',
    fiscalCode: '01999990996',
    phone: '0105550202',
    email: 'segreteria@circolosturla.test',
    doors: [
      ['Via del Tritone', '9', '16147', 'Sede'],
      ['Via dei Mille', '20', '16147', 'Magazzino'],
    ],
  },
  mario: { firstName: 'Mario', phone: '3475550203', doors: [['Salita Santa Brigida', '3', '16126']] },
  'teresa-costa': {
    firstName: 'Teresa',
    lastName: 'Costa',
    phone: '3475550204',
    email: 'teresa.costa@posta.test',
    doors: [
      ['Via Caprera', '12', '16146', 'Casa'],
      ['Via Cavallotti', '31', '16146', 'Negozio'],
    ],
  },
};

/** The id of the nth door of somebody served. */
export const doorOf = (customerId: string, door = 1) => `${customerId}-${door}`;

export function servedCustomers(businessId: string) {
  const customers: CustomerRecord[] = [];
  const contacts: ContactRecord[] = [];
  const addresses: AddressRecord[] = [];
  for (const [id, { phone, email = null, doors, ...fields }] of Object.entries(SERVED)) {
    customers.push({ ...NO_FIELDS, kind: 'lite', ...fields, id, businessId, archivedAt: null });
    const nameless = { denomination: null, firstName: null, lastName: null };
    const uses = { addressId: doorOf(id), receivesInvoices: false, receivesReports: true };
    contacts.push({ id: `${id}-contatto`, businessId, customerId: id, ...nameless, phone, email, ...uses });
    for (const [index, [street, houseNumber, postalCode, label = null]] of doors.entries()) {
      const place = { street, houseNumber, postalCode, city: 'Genova', province: 'GE', country: 'IT', label };
      const position = { latitude: 44.4 + customers.length / 500, longitude: 8.95 + index / 200 };
      addresses.push({ ...place, id: doorOf(id, index + 1), businessId, customerId: id, position });
    }
  }
  return { customers, contacts, addresses };
}
