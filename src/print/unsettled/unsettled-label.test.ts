import { expect, it } from 'vitest';
import { unsettledLabel } from './unsettled-label';

const KITCHEN = '«Cucina» non stampa';
const PIZZERIA = '«Pizzeria» non stampa';

it.each([
  [[null], 'Una stampa da controllare'],
  [[null, null], '2 stampe da controllare'],
  [[KITCHEN, KITCHEN], KITCHEN],
  [[null, KITCHEN], `${KITCHEN}, una stampa da controllare`],
  [['Scontrini di un’altra sede', KITCHEN, PIZZERIA], `${KITCHEN}, ${PIZZERIA}, Scontrini di un’altra sede`],
])('names what stands still before any question: %j', (waits, label) => {
  expect(unsettledLabel(waits.map((waitsFor) => ({ waitsFor })))).toBe(label);
});
