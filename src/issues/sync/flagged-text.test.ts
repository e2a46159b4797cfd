import { expect, it } from 'vitest';
import { flaggedText } from './flagged-text';

const ORDERS = [
  { id: 'numbered', displayNumber: '12', tableId: 'four' },
  { id: 'new', displayNumber: null, tableId: 'four' },
  { id: 'counter', displayNumber: null, tableId: null },
];
const UNSENT = 'nessuna risposta utile dal server, tentativi esauriti.';

it.each([
  ['addOrderItem', 'numbered', 'item_already_paid', /^aggiunta di una riga · ordine #12 · \d\d:\d\d — .*pagat/],
  ['sendOrderCourse', 'new', null, new RegExp(`^«vai con» · tavolo Quattro · .* — ${UNSENT}$`)],
  ['setOrderPeople', 'counter', null, /^numero di coperti · ordine al banco, numero al sync · /],
  ['closeOrder', 'gone', null, /^chiusura dell'ordine · un ordine non più in sala · /],
  ['recordPrintedReceipt', 'gone', null, /· vedi la schermata Hub · /],
])('tells where the stuck %s of the order "%s" is to be found', (kind, orderId, rule, text) => {
  const command = { id: 'stuck', kind, orderId, rule, lastError: null, updatedAt: '2026-03-01T12:00:00.000Z' };
  expect(flaggedText(command, ORDERS, [{ id: 'four', name: 'Quattro' }])).toMatch(text);
});
