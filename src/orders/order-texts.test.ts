import { expect, it } from 'vitest';
import { orderPlaceText } from './order-texts';

it.each([
  { place: orderPlaceText(true, '12', 'dine_in'), reads: '12' },
  { place: orderPlaceText(true, null, 'dine_in'), reads: 'Tavolo' },
  { place: orderPlaceText(false, null, 'dine_in'), reads: 'Banco' },
  { place: orderPlaceText(false, null, 'delivery'), reads: 'Domicilio' },
])('an order is at "$reads"', ({ place, reads }) => {
  expect(place).toBe(reads);
});
