import { expect, it, vi } from 'vitest';
import type { ReservationTarget } from '../../api/operations/orders/reservations';
import { ifAsAsked } from './if-as-asked';
import { placeOf } from './reservation-place';
import type { ReservationRow } from './reservation-row';
import { expectedSince, reservationDayWindow, upcomingTableBookings } from './reservation-times';
import { groupByService } from './service-groups';

const EVENING = Date.parse('2026-03-06T19:00:00.000Z');

const guests = (id: string, facts: Partial<ReservationRow> = {}, inMinutes = 0): ReservationRow => ({
  id,
  serviceId: 'dinner',
  serviceName: 'Cena',
  customerId: null,
  guestName: id,
  partySize: 2,
  status: 'confirmed',
  tableId: null,
  combinationId: null,
  ...facts,
  startsAt: new Date(EVENING + inMinutes * 60_000),
});

it('takes guests after midnight for those of the evening', () => {
  expect(reservationDayWindow(Date.parse('2026-03-07T01:00:00.000Z'))).toEqual({
    from: '2026-03-06T03:00:00.000Z',
    to: '2026-03-07T03:00:00.000Z',
  });
});

it('forgets at the end of the night who hasn’t come, while nobody can read the list again', () => {
  const rows = [guests('never came'), guests('for lunch', {}, 16 * 60), guests('at no time that is known', {}, NaN)];
  const expected = (now: number) => expectedSince(rows, reservationDayWindow(now).from).map(({ id }) => id);
  expect(expected(Date.parse('2026-03-07T02:59:00.000Z'))).toHaveLength(3);
  expect(expected(Date.parse('2026-03-07T03:00:00.000Z'))).toEqual(['for lunch', 'at no time that is known']);
});

it('lists each service with its guests as they come', () => {
  const rows = [
    guests('late', {}, 60),
    guests('alone at lunch', { serviceId: 'lunch', serviceName: 'Pranzo', partySize: 1 }, -400),
    guests('early', { partySize: 4 }),
  ];
  expect(
    groupByService(rows).map(({ heading, reservations }) => [heading, ...reservations.map(({ id }) => id)]),
  ).toEqual([
    ['PRANZO · 1 COPERTO', 'alone at lunch'],
    ['CENA · 6 COPERTI', 'early', 'late'],
  ]);
});

it('marks a table with its next guests two hours ahead, and until they sit', () => {
  const rows = [
    guests('second', { tableId: 'a' }, 90),
    guests('an hour late', { tableId: 'a' }, -60),
    guests('just in time', { tableId: 'b' }, 120),
    guests('too early to tell', { tableId: 'c' }, 121),
    guests('here', { tableId: 'd', status: 'seated' }),
  ];
  expect([...upcomingTableBookings(rows, EVENING)]).toEqual([
    ['a', '19:00'],
    ['b', '22:00'],
  ]);
});

it('changes nothing about guests who have come, or have gone, while somebody was being asked', async () => {
  const asked = guests('party', { tableId: 'a' });
  const change = vi.fn(async () => {});
  for (const rows of [[{ ...asked, status: 'seated' as const }], []]) {
    expect(await ifAsAsked(rows, asked, change)).toMatch(/^Questa prenotazione è appena cambiata/);
  }
  expect(change).not.toHaveBeenCalled();
  expect(await ifAsAsked([{ ...asked }], asked, change)).toBeNull();
});

const table = (id: string): ReservationTarget => ({ kind: 'table', id });
const joined: ReservationTarget = { kind: 'combination', id: 'x' };
const SEVERAL = /^È su più tavoli/;

it.each<[string, Partial<ReservationRow>, ReservationTarget | undefined, tableId: string | null, RegExp | null]>([
  ['T1', { tableId: 't1' }, joined, 't1', null],
  ['T2', { tableId: 't2' }, undefined, 't2', /^T2 è occupato/],
  ['T1 proposto', {}, table('t1'), 't1', null],
  ['senza tavolo', {}, table('gone'), null, /^Scegli prima un tavolo/],
  ['senza tavolo', {}, undefined, null, /^Scegli prima un tavolo/],
  ['unione proposta', {}, joined, null, SEVERAL],
  ['unione di tavoli', { combinationId: 'x' }, table('t1'), null, SEVERAL],
  ['tavolo · arrivato', { tableId: 'gone', status: 'seated' }, undefined, 'gone', null],
])('shows "%s" for %j, proposed %j', (text, facts, proposal, tableId, block) => {
  const names = new Map([
    ['t1', 'T1'],
    ['t2', 'T2'],
  ]);
  const room = { tableName: (id: string) => names.get(id) ?? null, isTableFree: (id: string) => id !== 't2' };
  const place = placeOf(guests('party', facts), proposal, room);
  expect(place).toMatchObject({ text, tableId });
  if (block) expect(place.arrivalBlock).toMatch(block);
  else expect(place.arrivalBlock).toBeNull();
});
