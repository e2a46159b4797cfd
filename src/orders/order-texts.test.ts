import { expect, it } from 'vitest';
import { displayNumberLabel, orderPlaceText } from './order-texts';

it.each([
  ['12', '#12'],
  ['—7', '#7'],
  ['T3', 'T3'],
  ['3B', '3B'],
  ['', ''],
])('writes the number %s as %s', (number, label) => {
  expect(displayNumberLabel(number)).toBe(label);
});

it.each([
  { place: orderPlaceText(true, '12', 'dine_in'), reads: '12' },
  { place: orderPlaceText(true, null, 'dine_in'), reads: 'Tavolo' },
  { place: orderPlaceText(false, null, 'dine_in'), reads: 'Banco' },
  { place: orderPlaceText(false, null, 'delivery'), reads: 'Domicilio' },
])('an order is at "$reads"', ({ place, reads }) => {
  expect(place).toBe(reads);
});
