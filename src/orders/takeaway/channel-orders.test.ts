import { expect, it } from 'vitest';
import type { WorkOrder } from '../../store/orders/work-order';
import { channelOrderRowText, sortAtOf, sortChannelOrders } from './channel-order-text';
import type { ChannelOrdersState } from './channel-orders-page';
import { listView } from './list-view';
import { orderDayOf } from './order-days';
import type { ChannelOrderRow } from './read-channel-orders';
import { rowLook } from './row-look';

/** A Saturday evening. */
const NOW = new Date('2026-03-07T20:00+01:00');
const at = (day: number, hour: number, minute = 0) => new Date(Date.UTC(2026, 2, day, hour - 1, minute)).toISOString();

function row(id: string, facts: Partial<ChannelOrderRow> = {}): ChannelOrderRow {
  const order = {
    id,
    displayNumber: null,
    customerName: null,
    customerPhone: null,
    scheduledAt: null,
    expectedAt: null,
    deliveryStreet: null,
    kitchenReleaseAt: null,
    origin: 'staff',
    paidCents: null,
    totalCents: 2000,
    dishCount: 2,
    kitchenNotSent: false,
    ...facts,
  } as ChannelOrderRow;
  return { ...order, sortAt: sortAtOf(order) };
}

it('lists what is due first, then by id, and last what has no time', () => {
  const due = { expectedAt: at(7, 20, 30) };
  const rows = [
    row('z'),
    row('b', due),
    row('a', { ...due, scheduledAt: at(7, 19) }),
    row('c', { scheduledAt: at(7, 20) }),
  ];
  expect(sortChannelOrders(rows).map(({ id }) => id)).toEqual(['c', 'a', 'b', 'z']);
});

it.each([
  [null, 'today'],
  [at(6, 23, 30), 'today'],
  [at(7, 23, 59), 'today'],
  [at(8, 0, 15), 'today'],
  [at(8, 4), 'tomorrow'],
  [at(9, 3, 59), 'tomorrow'],
  [at(9, 4), 'later'],
])('puts an order due at %s under %s', (due, day) => {
  expect(orderDayOf(due, NOW)).toBe(day);
});

it('names the guest, the door and how late it is', () => {
  const order = { customerName: '', scheduledAt: null, expectedAt: at(7, 19, 50), deliveryPostalCode: '16121' };
  const text = (street: string | null) => channelOrderRowText({ ...order, deliveryStreet: street } as WorkOrder, NOW);
  expect(text('Via Roma')).toMatchObject({
    nameLabel: 'senza nome',
    etaLabel: 'pronto verso 19:50 · in ritardo di 10 min',
    late: true,
    addressLabel: 'Via Roma · 16121',
  });
  expect(text(null).addressLabel).toBeNull();
});

const labels = (facts: Partial<ChannelOrderRow>, state?: 'ready') => {
  const { badges, ...look } = rowLook(row('order', facts), 'delivery', state, NOW);
  return { ...look, badges: badges!.map(({ label }) => label) };
};

it.each([
  ['hasn’t been sent', { kitchenNotSent: true }, 'DO', 'warning', ['Da mandare in cucina'], '2 piatti'],
  ['is ready', { expectedAt: at(7, 20, 15) }, '20:15', 'info', ['Pronto'], '2 piatti'],
  [
    'is cooked later tonight',
    { scheduledAt: at(7, 22), kitchenReleaseAt: at(7, 21, 30) },
    '22:00',
    'warning',
    ['Cucina alle 21:30'],
    'cucina 21:30 · 2 piatti',
  ],
  [
    'is cooked the day before',
    { scheduledAt: at(9, 12), kitchenReleaseAt: at(8, 18), dishCount: 1 },
    '12:00',
    'warning',
    ['Cucina dom 8 alle 18:00'],
    'cucina dom 8 18:00 · 1 piatto',
  ],
  ['is owed for', { origin: 'online', paidCents: 1800 }, 'DO', 'info', ['Online', 'Da pagare', 'Pronto'], '2 piatti'],
  ['is paid', { origin: 'online', paidCents: 2000 }, 'DO', 'info', ['Online', 'Pagato', 'Pronto'], '2 piatti'],
])('shows that an order %s', (_what, facts, lead, leadTone, badges, sub) => {
  expect(labels(facts, 'ready')).toMatchObject({ lead, leadTone, badges, sub });
});

it.each([
  ['cooks', {}, ['Da pagare', 'Pronto']],
  // The button beside it says that the kitchen waits for it.
  ['waits', { kitchenNotSent: true }, ['Da pagare']],
])('shows on a phone no more badges than fit, when an order from outside %s', (_what, facts, badges) => {
  const order = row('order', { origin: 'online', paidCents: 0, ...facts });
  expect(rowLook(order, 'takeaway', 'ready', NOW, true).badges!.map(({ label }) => label)).toEqual(badges);
});

it('filters by what the till knows itself, and by what the cloud says while it can be heard', () => {
  const rows = [
    row('new', { kitchenNotSent: true }),
    row('cooked', { customerName: 'Anna' }),
    row('next', { scheduledAt: at(8, 12) }),
  ];
  const page = { rows, now: NOW, notice: null, isRefreshing: false };
  const view = (progress: ChannelOrdersState['progress'], filter: 'all' | 'kitchen' | 'ready', search = '') =>
    listView({ ...page, progress }, { day: 'today', filter, search });

  const known = new Map([['cooked', 'ready']] as const);
  expect(view(known, 'ready')).toMatchObject({
    state: 'ready',
    shown: [{ id: 'cooked' }],
    statusCounts: { all: 2, kitchen: 1, preparing: 0, ready: 1 },
    dayCounts: { today: 2, tomorrow: 1, later: 0 },
  });
  expect(view('error', 'ready').state).toBe('error');
  expect(view('error', 'kitchen')).toMatchObject({ state: 'ready', shown: [{ id: 'new' }] });
  expect(view('error', 'all').statusCounts).toEqual({ all: 2, kitchen: 1 });
  expect(view(known, 'all', ' ANNA')).toMatchObject({ summary: '1 di 2 ordini · € 20,00' });
});
