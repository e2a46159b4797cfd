import { expect, test } from 'vitest';
import { belowMinimum, isDeliverableAddress, suggestZone } from './delivery';

test.each([
  ['20 121', { zoneId: 'centre' }],
  ['20122', { ambiguous: ['centre', 'south'] }],
  ['20100', { outOfArea: true }],
  ['2012', { outOfArea: true }],
  ['20121a', { outOfArea: true }],
])('the postal code "%s" lies in %j', (postalCode, suggestion) => {
  const zones = [
    { id: 'centre', postalCodes: ['20121', '20122'] },
    { id: 'south', postalCodes: [' 20122', ''] },
  ];
  expect(suggestZone(postalCode, zones)).toEqual(suggestion);
});

test.each([
  [1500, 2000, { missingCents: 500 }],
  [2000, 2000, null],
  [0, 0, null],
])('%d cents against a minimum of %d', (total, minOrderCents, missing) => {
  expect(belowMinimum(total, { minOrderCents })).toEqual(missing);
});

test('nobody delivers to a street without a number', () => {
  const address = {
    deliveryStreet: 'Via Dante',
    deliveryHouseNumber: '7',
    deliveryPostalCode: '20121',
    deliveryCity: 'Milano',
  };
  expect(isDeliverableAddress(address)).toBe(true);
  expect(isDeliverableAddress({ ...address, deliveryHouseNumber: ' ' })).toBe(false);
});
