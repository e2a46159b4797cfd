/*
 * Turns fixed lists of guests into the customer, contact and address records of a business, and
 * adds delivery zones for the given locations, two guest accounts and a company directory.
 * guestsOf walks the guests once and derives the ids of customer, contact and address from the
 * same position, which is how the three records refer to one another. An archived customer and a
 * second address for the first guest are appended after the loop.
 */
import { createHash } from 'node:crypto';
import { NO_FIELDS } from '../customers/customer';
import type {
  AddressRecord,
  CompanyRecord,
  ContactRecord,
  CustomerRecord,
  DeliveryZoneRecord,
  GuestAccountRecord,
} from '../customers/records';

/**
 * The customer's own fields lie flat beside phone and street, which guestsOf splits off into
 * contact and address records. It also assigns id and businessId, hence their absence here.
 */
interface Guest extends Partial<Omit<CustomerRecord, 'businessId' | 'id'>> {
  phone: string;
  street?: string;
  houseNumber?: string;
  postalCode?: string;
}

/**
 * Takes the first two words of the name; a third would be dropped. Entries that need more spread
 * the result first and override after it, as Giulia's does to turn kind from lite into fiscal.
 */
const person = (name: string, phone: string, street?: string, houseNumber?: string, postalCode?: string): Guest => {
  const [firstName, lastName] = name.split(' ');
  return { kind: 'lite', firstName, lastName, phone, street, houseNumber, postalCode };
};

/**
 * The order is part of the data: index 0 becomes cliente-1 and the law firm at index 12 becomes
 * cliente-13. Other demo records name customers by these ids, so a new guest belongs at the end.
 */
const GUESTS: readonly Guest[] = [
  {
    ...person('Giulia Parodi', '3471234501', 'Via San Lorenzo', '21', '16123'),
    kind: 'fiscal',
    fiscalCode: 'PRDGLI84E52D969I',
    legalStreet: 'Via San Lorenzo',
    legalHouseNumber: '21',
    legalPostalCode: '16123',
    legalCity: 'Genova',
    legalProvince: 'GE',
  },
  { ...person('Marco Canepa', '3471234502'), kind: 'fiscal', fiscalCode: 'CNPMRC79S03D969J' },
  person('Elena Traverso', '3471234503', 'Via Caffa', '8', '16129'),
  person('Andrea Bruzzone', '3471234504', 'Corso Italia', '40', '16145'),
  person('Chiara Repetto', '3471234505', 'Via Boccadasse', '3', '16145'),
  person('Paolo Risso', '3471234506', 'Via Garibaldi', '12', '16124'),
  person('Francesca Oliveri', '3471234507', 'Salita Pollaiuoli', '5', '16123'),
  person('Davide Ferrando', '3471234508', 'Via XX Settembre', '101', '16121'),
  person('Silvia Pittaluga', '3471234509', 'Via Albaro', '17', '16145'),
  person('Matteo Costa', '3471234510'),
  {
    ...person('Anna Dagnino', '3471234511', 'Via Luccoli', '30', '16123'),
    nickname: 'la prof',
    note: 'Allergica ai crostacei',
  },
  person('Roberto Sciaccaluga', '3471234512', 'Via Pré', '66', '16126'),
  {
    kind: 'fiscal',
    companyName: 'Studio Legale Ghiglione',
    vatNumber: 'IT03456780992',
    fiscalCode: '03456780992',
    sdiRecipientCode: 'M5UXCR1',
    legalStreet: 'Via Roma',
    legalHouseNumber: '7',
    legalPostalCode: '16121',
    legalCity: 'Genova',
    legalProvince: 'GE',
    phone: '0105550101',
  },
  {
    kind: 'fiscal',
    companyName: 'Cantieri Navali Sturla Srl',
    vatNumber: 'IT02119300990',
    fiscalCode: '02119300990',
    pecEmail: 'amministrazione@pec.cantieristurla.test',
    legalStreet: 'Via del Tritone',
    legalHouseNumber: '1',
    legalPostalCode: '16147',
    legalCity: 'Genova',
    legalProvince: 'GE',
    phone: '0105550102',
  },
];

const COMPANIES: readonly CompanyRecord[] = [
  {
    id: 'IT01784500991',
    businessName: 'Edilizia Levante Srl',
    fiscalCode: '01784500991',
    sdiRecipientCode: 'KRRH6B9',
    legalStreet: 'Via Canevari',
    legalHouseNumber: '22',
    legalPostalCode: '16137',
    legalCity: 'Genova',
    legalProvince: 'GE',
    legalCountry: 'IT',
  },
];

/** Left the neighbourhood years ago; their VAT number is still theirs. */
const ARCHIVED = {
  ...NO_FIELDS,
  id: 'cliente-archiviato',
  kind: 'fiscal',
  companyName: 'Ferramenta Molo Srl',
  vatNumber: 'IT01555550993',
  legalStreet: 'Via al Molo',
  legalPostalCode: '16128',
  legalCity: 'Genova',
  legalProvince: 'GE',
  archivedAt: '2024-06-30T10:00:00.000Z',
} as const;

/**
 * The two lists share no postal code, so an address falls into one zone at most: 16123 costs 200
 * cents, 16145 costs 350 and 15 more minutes.
 */
const ZONES = [
  { name: 'Centro storico', postalCodes: ['16121', '16123', '16124', '16126'], deliveryFeeCents: 200, extraMinutes: 0 },
  { name: 'Foce e Albaro', postalCodes: ['16129', '16145'], deliveryFeeCents: 350, extraMinutes: 15 },
];

/** What the QR code of a guest's own account says. */
const accountCode = (text: string) =>
  `${Buffer.from(JSON.stringify({ v: 1, account: text })).toString('base64url')}.${createHash('sha256').update(text).digest('hex')}`;

export function guestsOf(businessId: string, locationIds: readonly string[]) {
  const customers: CustomerRecord[] = [];
  const contacts: ContactRecord[] = [];
  const addresses: AddressRecord[] = [];

  for (const [index, { phone, street, houseNumber = null, postalCode = '', ...fields }] of GUESTS.entries()) {
    const customerId = `cliente-${index + 1}`;
    // What remains in fields after phone and address are taken out belongs to the customer. It is
    // spread last so that it overrides the defaults, kind included.
    customers.push({
      id: customerId,
      businessId,
      kind: 'lite',
      archivedAt: null,
      ...NO_FIELDS,
      ...fields,
    });
    // Without a street there is no address and the contact's addressId stays null. Marco at index
    // 1 has none, so there is no indirizzo-2 and the numbering has a gap. A company's legalStreet
    // does not count as one.
    const addressId = street ? `indirizzo-${index + 1}` : null;
    if (street && addressId) {
      const place = { street, houseNumber, postalCode, city: 'Genova', province: 'GE', label: null, country: 'IT' };
      // The offset keeps guests from sharing a point on the map: index 2 lands at 44.407, 8.934.
      const position = { latitude: 44.405 + index / 1000, longitude: 8.93 + index / 500 };
      addresses.push({ id: addressId, businessId, customerId, ...place, position });
    }
    const nameless = { denomination: null, firstName: null, lastName: null, email: null };
    const contact = { ...nameless, phone, addressId, receivesInvoices: false, receivesReports: false };
    contacts.push({ id: `contatto-${index + 1}`, businessId, customerId, ...contact });
  }

  customers.push({ ...ARCHIVED, businessId });
  // She also orders to her workplace.
  const workplace = {
    street: 'Piazza De Ferrari',
    houseNumber: '1',
    postalCode: '16121',
    city: 'Genova',
    province: 'GE',
  };
  addresses.push({
    ...workplace,
    id: 'indirizzo-ufficio',
    businessId,
    customerId: 'cliente-1',
    label: 'Ufficio',
    country: 'IT',
    position: { latitude: 44.407, longitude: 8.934 },
  });

  // Zone ids carry the location to stay unique, so two locations get four records, from
  // porto-zona-1 onwards.
  const deliveryZones: DeliveryZoneRecord[] = locationIds.flatMap((locationId) =>
    ZONES.map((zone, sortOrder) => ({
      ...zone,
      id: `${locationId}-zona-${sortOrder + 1}`,
      locationId,
      minOrderCents: 1500,
      vatRate: 10,
      sortOrder,
      archivedAt: null,
    })),
  );
  // One account has no customer behind it yet, the other is linked to cliente-1.
  const guestAccounts: GuestAccountRecord[] = [
    { id: accountCode('nuova'), firstName: 'Irene', lastName: 'Bozzo', customerIds: [] },
    { id: accountCode('nota'), firstName: 'Giulia', lastName: 'Parodi', customerIds: ['cliente-1'] },
  ];
  return { customers, contacts, addresses, deliveryZones, guestAccounts, companies: COMPANIES };
}
