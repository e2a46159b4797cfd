import { beforeEach, expect, it } from 'vitest';
import { replaceCatalog } from '../../store/catalogue/catalogue-store';
import type { CatalogDeliveryZone } from '../../store/catalogue/records';
import { downloadAddresses, downloadContacts, downloadCustomers } from '../../store/customers/customer-fixtures';
import type { LocalDb } from '../../store/local-db';
import { addOrder, newTillDb } from '../../store/orders/order-fixtures';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { callerOrders } from './caller-orders';
import { createOrderForCaller } from './order-for-caller';

const HOME = {
  id: 'home',
  customerId: 'rossi',
  street: 'Via Roma',
  houseNumber: '1',
  postalCode: '16121',
  city: 'Genova',
  province: 'GE',
  label: null,
};

let db: LocalDb;
beforeEach(() => {
  db = newTillDb();
  downloadCustomers(db, { id: 'rossi', firstName: 'Anna', lastName: 'Rossi' });
  downloadContacts(db, { id: 'mobile', phone: '3471234501' });
});

function drawZones(...zones: Partial<CatalogDeliveryZone>[]): void {
  const zone = { name: '', postalCodes: ['16121'], minOrderCents: 0, extraMinutes: 0, sortOrder: 0, archivedAt: null };
  const records = zones.map((facts, index) => {
    const payload = { ...zone, id: `zone-${index}`, deliveryFeeCents: 200, vatRate: 10, ...facts };
    return { id: payload.id, payload };
  });
  replaceCatalog(db, 'deliveryZone', 'trattoria', records, '');
}

const order = (channel: 'takeaway' | 'delivery', phoneNumber = '+39 347 1234501') =>
  createOrderForCaller(db, { locationId: 'trattoria', phoneNumber, channel });
const feesOf = (orderId: string) => readItems(db, orderId).map(({ unitPriceCents }) => unitPriceCents);

it('delivers to the one address of a regular, for the fee of its zone', () => {
  downloadAddresses(db, HOME);
  drawZones({ archivedAt: '2025-01-01T00:00:00.000Z', deliveryFeeCents: 900 }, {}, { postalCodes: ['16145'] });
  const id = order('delivery');
  expect(readOrder(db, id)).toMatchObject({
    channel: 'delivery',
    people: 0,
    customerId: 'rossi',
    customerName: 'Anna Rossi',
    customerPhone: '+39 347 1234501',
    addressId: 'home',
    deliveryStreet: 'Via Roma',
    deliveryZoneId: 'zone-1',
  });
  expect(feesOf(id)).toEqual([200]);

  drawZones({}, {});
  expect(readOrder(db, order('delivery'))).toMatchObject({ addressId: 'home', deliveryZoneId: null });
  expect(readOrder(db, order('takeaway'))).toMatchObject({ customerId: 'rossi', addressId: null });
});

it('leaves the address to be asked for when there are several', () => {
  downloadAddresses(db, HOME, { ...HOME, id: 'work' });
  drawZones({});
  const id = order('delivery');
  expect(readOrder(db, id)).toMatchObject({ customerId: 'rossi', addressId: null, deliveryStreet: null });
  expect(feesOf(id)).toEqual([]);
});

it('keeps the number of somebody whom the till doesn’t know', () => {
  expect(readOrder(db, order('takeaway', '0105559999'))).toMatchObject({
    customerId: null,
    customerName: null,
    customerPhone: '0105559999',
  });
});

it('lists what a caller has ordered, what is due first first', () => {
  const due = (minute: number) => new Date(Date.UTC(2026, 2, 1, 19, minute)).toISOString();
  const mine = { customerId: 'rossi', channel: 'takeaway' } as const;
  addOrder(db, 'no-time', { ...mine, displayNumber: '7' });
  addOrder(db, 'later', { ...mine, channel: 'delivery', scheduledAt: due(0), expectedAt: due(30) });
  addOrder(db, 'sooner', { ...mine, displayNumber: '12', scheduledAt: due(10) });
  const rows = callerOrders(db, 'trattoria', { customerId: 'rossi', phoneNumber: '' }, new Date(due(15)));
  expect(rows).toEqual([
    { id: 'sooner', title: 'Asporto · #12', etaLabel: expect.stringMatching(/ · in ritardo di 5 min$/), late: true },
    {
      id: 'later',
      title: 'Domicilio · n. al sync',
      etaLabel: expect.stringMatching(/ · mancano 15 min$/),
      late: false,
    },
    { id: 'no-time', title: 'Asporto · #7', etaLabel: 'orario al sync', late: false },
  ]);
});
