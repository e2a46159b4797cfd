/*
 * Assembles the demo business from its parts: staff, catalogue, guests, field work, rooms,
 * devices, promotions, bookings and register layouts. The builders receive the same business and
 * location ids, which is what makes their records fit together. Those that depend on the time
 * share one value of now, so passing a fixed one keeps bookings and field work consistent with
 * each other. Where several parts yield the same kind of record, the lists are joined before they
 * enter the snapshot.
 */
import type { BusinessRecord, LocationRecord } from '../identity/records';
import type { CloudSnapshot } from '../state';
import { bookingsOf } from './bookings';
import { catalogueOf, type Card } from './catalogue';
import { devicesOf } from './devices';
import { guestsOf } from './guests';
import { BAR_CARD, RESTAURANT_CARD } from './menu-card';
import { promotionsOf } from './promotions';
import { registerLayoutsOf } from './register-layout';
import { roomsOf } from './rooms';
import { staffOf } from './staff';
import { fieldWorkOf } from './works/field-work';

/**
 * Rates here are in basis points, 1000 for 10%, whereas the delivery zones and modifier prices
 * write the same rate as 10.
 */
const BUSINESS: BusinessRecord = {
  id: 'levante',
  name: 'Osteria Levante',
  emitter: {
    businessName: 'Levante di Parodi Marta & C. Snc',
    vatNumber: '01345600991',
    legalStreet: 'Calata Mandraccio',
    legalHouseNumber: '14',
    legalPostalCode: '16128',
    legalCity: 'Genova',
    legalProvince: 'GE',
  },
  vatRates: [
    { basisPoints: 400, label: '4%' },
    { basisPoints: 1000, label: '10%' },
    { basisPoints: 2200, label: '22%' },
  ],
};

const HOURS = [
  { start: '12:00', end: '15:00' },
  { start: '18:30', end: '23:30' },
];

const locationOf = (id: string, name: string): LocationRecord => ({
  id,
  businessId: BUSINESS.id,
  name,
  timeZone: 'Europe/Rome',
  profile: {
    logoKey: null,
    email: `${id}@levante.test`,
    // Closed on Mondays.
    openingHours: [1, 2, 3, 4, 5, 6, 7].map((day) => ({ day, ranges: day === 1 ? [] : HOURS })),
  },
  receiptProvider: 'physical_printer',
  onlineOrders: [
    { channel: 'takeaway', enabled: true, paused: false },
    { channel: 'delivery', enabled: true, paused: false },
  ],
  assetFaultReasons: [],
});

/**
 * The order matters: staff whose grants cover the first location alone get porto. The ids also
 * appear literally further down, for devices, bookings and layouts.
 */
const LOCATIONS = [locationOf('porto', 'Porto Antico'), locationOf('boccadasse', 'Boccadasse')];

/**
 * The bar's categories stand on both cards, but the card named Bar is for dine_in only.
 */
const CARDS: readonly Card[] = [
  { name: 'Ristorante', channels: ['dine_in', 'takeaway', 'delivery'], categories: [...RESTAURANT_CARD, ...BAR_CARD] },
  { name: 'Bar', channels: ['dine_in'], categories: BAR_CARD },
];

/** A believable restaurant with two houses, as the cloud knows it before the first order of the day. */
export function osteria(cards = CARDS, now = Date.now()): Partial<CloudSnapshot> {
  const ids = LOCATIONS.map(({ id }) => id);
  const rooms = ids.map((id) => roomsOf(id));
  const devices = [
    devicesOf('porto', ['Cassa sala', 'Cassa bar'], '127.0.0.1'),
    // A network of its own, on which nothing answers.
    devicesOf('boccadasse', ['Cassa'], '127.0.0.2'),
  ];
  const guests = guestsOf(BUSINESS.id, ids);
  // Guests and field work both bring customers, contacts and addresses. They are taken out here
  // and concatenated below, because spreading both objects would let the later lists replace the
  // earlier ones.
  const { customers, contacts, addresses, ...fieldWork } = fieldWorkOf(BUSINESS.id, 'porto', now);
  return {
    businesses: [BUSINESS],
    locations: LOCATIONS,
    ...staffOf(BUSINESS.id, ids),
    ...catalogueOf(BUSINESS.id, ids, cards),
    ...guests,
    customers: [...guests.customers, ...customers],
    contacts: [...guests.contacts, ...contacts],
    addresses: [...guests.addresses, ...addresses],
    ...fieldWork,
    floors: rooms.flatMap(({ floors }) => floors),
    tables: rooms.flatMap(({ tables }) => tables),
    ...together(devices),
    ...promotionsOf(BUSINESS.id, ids),
    reservations: bookingsOf('porto', now),
    registerLayouts: registerLayoutsOf('boccadasse'),
  };
}

/** The same kinds of records from several places, each kind as one list. */
function together<Part extends Record<string, readonly unknown[]>>(parts: readonly Part[]): Part {
  // The kinds are read from the first part, so there must be at least one, and a kind that only a
  // later part had would be lost.
  const kinds = Object.keys(parts[0]!).map((kind) => [kind, parts.flatMap((part) => part[kind]!)]);
  return Object.fromEntries(kinds);
}
