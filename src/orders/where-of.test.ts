import { expect, it } from 'vitest';
import { whereOf } from './where-of';

const TABLES = [
  { id: 't4', name: '4' },
  { id: 'veranda', name: 'Veranda' },
  { id: 'joined', name: '9+10' },
  { id: 'three', name: 'V9+V10+V11' },
];

it.each([
  ['takeaway', 't4', 'Asporto', 'AS'],
  ['delivery', null, 'Domicilio', 'DO'],
  ['dine_in', null, 'Banco', 'BA'],
  ['dine_in', 'gone', 'Sala', 'SA'],
  ['dine_in', 't4', 'Tavolo 4', 'T4'],
  ['dine_in', 'veranda', 'Veranda', 'VER'],
  ['dine_in', 'joined', '9+10', '9+10'],
  ['dine_in', 'three', 'V9+V10+V11', 'V9+…'],
] as const)('an order for %s at table %s is shown as %s', (channel, tableId, title, lead) => {
  expect(whereOf({ channel, tableId }, TABLES)).toMatchObject({ title, lead });
});
