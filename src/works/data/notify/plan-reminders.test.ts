import { expect, it } from 'vitest';
import type { FieldWork } from '../../../domain/works/field-work';
import { planReminders } from './plan-reminders';

const work = (id: string, more: Partial<FieldWork> = {}) =>
  ({
    id,
    locationId: 'porto',
    status: 'scheduled',
    title: `Lavoro ${id}`,
    address: null,
    plannedStartAt: null,
    closeDeadlineAt: null,
    ...more,
  }) as FieldWork;

const bar = { label: ' Bar Sport ', street: 'Via Roma', houseNumber: '12', city: 'Genova' } as FieldWork['address'];

const plan = (now: string, ...works: FieldWork[]) =>
  planReminders({ works, now: new Date(now), timeZone: 'Europe/Rome', locationId: 'porto' });
const told = (now: string, ...works: FieldWork[]) => plan(now, ...works).map(({ at, title }) => `${at} ${title}`);

it('reminds of the next works an hour before, and in the evening of what is to be closed', () => {
  const works = [
    work('soon', { plannedStartAt: '2026-03-06T08:30:00.000Z', address: bar }),
    work('late', { plannedStartAt: '2026-03-06T18:00:00.000Z', address: bar }),
    work('done', { plannedStartAt: '2026-03-06T12:00:00.000Z', status: 'done' }),
    work('away', { plannedStartAt: '2026-03-06T12:00:00.000Z', locationId: 'boccadasse' }),
    work('odd', { plannedStartAt: 'domani', closeDeadlineAt: 'mai' }),
  ];
  const at = '2026-03-06T17:00:00.000Z';
  expect(plan('2026-03-06T08:00:00.000Z', ...works)).toEqual([
    {
      id: 'evening:2026-03-06',
      at,
      title: 'Hai 2 interventi da chiudere',
      body: 'Bar Sport',
      data: { locationId: 'porto' },
    },
    {
      id: 'start:late',
      at,
      title: 'Alle 19:00',
      body: 'Bar Sport, Via Roma 12, Genova',
      data: { locationId: 'porto', workId: 'late' },
    },
  ]);
});

it('names the works of an evening by their planned start', () => {
  const at = (id: string, hour: string) => work(id, { plannedStartAt: `2026-03-06T${hour}:00:00.000Z` });
  const [evening] = plan('2026-03-06T16:30:00.000Z', at('a', '15'), at('b', '08'), at('c', '12'));
  expect(evening!.body).toBe('Lavoro b, Lavoro c, Lavoro a');
});

it.each([
  ['the day before', '2026-03-06T07:00:00.000Z', '2026-03-07T08:00:00.000Z', 'domani alle 09:00'],
  ['never once it is closer than a day', '2026-03-06T22:00:00.000Z', '2026-03-07T08:00:00.000Z', null],
  // The clocks go back on the 25th of October and forward on the 29th of March.
  ['on a day of 25 hours', '2026-10-24T12:00:00.000Z', '2026-10-25T22:30:00.000Z', 'oggi alle 23:30'],
  ['on a day of 23 hours', '2026-03-27T12:00:00.000Z', '2026-03-29T22:30:00.000Z', 'lunedì 30 marzo alle 00:30'],
])('warns of a deadline %s', (_when, now, closeDeadlineAt, title) => {
  const at = new Date(Date.parse(closeDeadlineAt) - 86_400_000).toISOString();
  expect(told(now, work('a', { closeDeadlineAt }))).toEqual(title ? [`${at} Chiudi entro ${title}`] : []);
});
