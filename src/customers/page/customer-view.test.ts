import { expect, it } from 'vitest';
import type { CustomerOrder } from '../../api/operations/customers/customer-page';
import { customerFigures, customerOrderRow, waitingOrders } from './customer-view';

const THIS_YEAR = { year: '2026' };

it('says how a customer has done this year, in the words that fit', () => {
  const stats = { collectedCents: 123_456, lastOrderAt: '2026-03-06T23:30:00Z' };
  const facts = { ...THIS_YEAR, stats, issued: { hasMore: true, nodes: Array(100).fill({ id: 'invoice' }) } };
  const valuesOf = (isWide: boolean) => customerFigures(facts, isWide).map(({ value }) => value);
  expect([valuesOf(true), valuesOf(false)]).toEqual([
    ['€ 1.234,56', '100+', '7 mar'],
    ['€ 1.234', '100+', '7 mar'],
  ]);
});

it.each([
  ['open', 800, 'aperto'],
  ['canceled', 800, 'annullato'],
  ['closed', 0, 'pagato'],
  ['closed', 800, 'chiuso'],
] as const)('shows an order that is %s with %i cents to pay as "%s"', (status, remainingCents, state) => {
  const order: CustomerOrder = {
    id: 'order',
    displayNumber: '12',
    channel: 'dine_in',
    tableId: 'table',
    status,
    createdAt: '2026-03-06T23:30:00Z',
    totalCents: 800,
    remainingCents,
  };
  expect(customerOrderRow(order, [{ id: 'table', name: '4' }])).toEqual({
    title: 'Ordine 12 · Tavolo 4',
    subtitle: `7 mar · 00:30 · ${state}`,
    amount: '€ 8,00',
    struck: status === 'canceled',
  });
});

it('counts the waiting orders that it has no room for', () => {
  const moreOf = (count: number) => {
    const payments = Array.from({ length: count }, (_, index) => ({
      id: `${index}`,
      orderNumber: null,
      date: '2026-03-07',
      grossCents: 100,
      deadline: '2026-04-15',
    }));
    return waitingOrders({ payments }).more;
  };
  expect([3, 4, 5].map(moreOf)).toEqual([null, 'Altro 1 ordine', 'Altri 2 ordini']);
});
