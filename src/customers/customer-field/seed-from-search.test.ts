import { expect, it } from 'vitest';
import { seedFromSearch } from './seed-from-search';

it.each([
  [' ', null],
  ['it 0178 4500 991', { vatNumber: 'IT01784500991' }],
  ['01784500991', { vatNumber: '01784500991' }],
  ['rssmra80a01h501u', { fiscalCode: 'RSSMRA80A01H501U' }],
  ['Ristorante Bella', { companyName: 'Ristorante Bella' }],
])('"%s" begins a customer with %j', (text, fields) => {
  expect(seedFromSearch(text)).toEqual(fields && { fields });
});
