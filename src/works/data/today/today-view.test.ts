import { expect, it } from 'vitest';
import type { FieldExtension, FieldWork } from '../../../domain/works/field-work';
import { closeCardText } from './close-card-text';
import { relativeStartText } from './deadline-text';
import { deadlineOfWork, todayView } from './today-view';

const ROME = 'Europe/Rome';
/** A Friday, at nine in Rome. */
const NOW = new Date('2026-03-06T08:00:00.000Z');

const work = (id: string, day: number, more: Partial<FieldWork> = {}) =>
  ({
    id,
    status: 'scheduled',
    plannedStartAt: `2026-03-0${day}T07:00:00.000Z`,
    plannedEndAt: `2026-03-0${day}T09:00:00.000Z`,
    createdAt: '2026-02-01T09:00:00.000Z',
    closeDeadlineAt: null,
    deadlineExtensions: [],
    assignedStaffIds: ['bruno'],
    ...more,
  }) as FieldWork;

const view = (works: FieldWork[], block: Parameters<typeof todayView>[1] = null, staffId: string | null = null) => {
  const { overdue, route } = todayView(works, block, NOW, ROME, staffId);
  return {
    overdue,
    rows: overdue.works.map((row) => [row.work.id, row.blocking]),
    stops: route.map((stop) => [stop.work.id, stop.position, stop.next]),
  };
};

it('separates what has to be closed from the route of the day', () => {
  const yesterday = work('yesterday', 5);
  const today = [work('late', 6, { plannedStartAt: '2026-03-06T15:00:00.000Z' }), work('early', 6)];
  const others = [work('done', 5, { status: 'done' }), work('tomorrow', 7), work('anna', 6, { assignedStaffIds: [] })];
  const shown = view([yesterday, ...today, ...others, yesterday], null, 'bruno');
  expect(shown.rows).toEqual([['yesterday', false]]);
  expect(shown.stops).toEqual([
    ['early', 1, true],
    ['late', 2, false],
  ]);
  expect(shown.overdue).toMatchObject({ deadlineAt: '2026-03-08T09:00:00.000Z', hoursLeft: 49, blocked: false });
});

it.each<[string, Partial<FieldWork>, 'close' | 'go' | null]>([
  ['has gone on since last night', { plannedStartAt: '2026-03-05T21:00:00.000Z' }, 'go'],
  ['goes on for days', { plannedStartAt: '2026-03-02T07:00:00.000Z', plannedEndAt: '2026-03-07T16:00:00.000Z' }, 'go'],
  [
    'ended at midnight',
    { plannedStartAt: '2026-03-05T21:00:00.000Z', plannedEndAt: '2026-03-05T23:00:00.000Z' },
    'close',
  ],
  ['begins at midnight', { plannedStartAt: '2026-03-05T23:00:00.000Z', plannedEndAt: null }, 'go'],
  ['begins tonight', { plannedStartAt: '2026-03-06T23:00:00.000Z', plannedEndAt: '2026-03-07T01:00:00.000Z' }, null],
])('never loses sight of a work that %s', (_what, planned, place) => {
  const { rows, stops } = view([work('w', 6, planned)]);
  expect([rows.length, stops.length]).toEqual([Number(place === 'close'), Number(place === 'go')]);
});

it('takes the cloud’s word for what blocks the technician', () => {
  const works = [work('old', 2), work('today', 6), work('done', 3, { status: 'done' })];
  const expired = [['old', true]];
  expect(view(works)).toMatchObject({ rows: expired, overdue: { blocked: true, hoursLeft: 0 } });
  expect(view(works, { blocked: false, overdueIds: [] })).toMatchObject({ rows: expired, overdue: { blocked: false } });
  const listed = view(works, { blocked: true, overdueIds: ['today', 'done'] });
  expect(listed).toMatchObject({ rows: [...expired, ['today', true]], stops: [] });
});

it('keeps the page when a work’s times can’t be read', () => {
  const odd = work('odd', 5, { plannedStartAt: 'domani', plannedEndAt: 'mai' });
  expect(view([odd, work('old', 5)], { blocked: true, overdueIds: ['odd'] }).rows).toEqual([
    ['odd', true],
    ['old', false],
  ]);
});

it('counts the deadline as the office has extended it, unless the cloud names one', () => {
  const granted = {
    status: 'GRANTED' as const,
    newDeadlineAt: '2026-03-12T09:00:00.000Z',
    decidedAt: NOW.toISOString(),
  };
  const extended = { deadlineExtensions: [granted as FieldExtension] };
  expect(deadlineOfWork(work('a', 5, extended), ROME)).toBe(granted.newDeadlineAt);
  const closeDeadlineAt = '2026-03-07T09:00:00.000Z';
  expect(deadlineOfWork(work('a', 5, { ...extended, closeDeadlineAt }), ROME)).toBe(closeDeadlineAt);
});

it('says by when to close what, and what to do once it is too late', () => {
  const text = (...given: Parameters<typeof view>) => closeCardText(view(...given).overdue, ROME);
  expect(text([work('yesterday', 5)])).toEqual({
    title: '1 intervento da chiudere',
    text: 'Hai 72 ore per chiuderli. Chiudili entro domenica 8 marzo, ore 10:00. Mancano 49 ore, poi restano solo questi.',
    othersCaption: null,
  });
  expect(text([work('a', 2), work('b', 5), work('c', 5)])).toEqual({
    title: 'Prima chiudi l’intervento scaduto',
    text: 'Le 72 ore sono scadute giovedì 5 marzo, ore 10:00. Per tornare a lavorare chiudi questo, oppure chiedi una proroga.',
    othersCaption: 'Da chiudere anche questi 2, non ancora scaduti:',
  });
  expect(text([work('a', 1), work('b', 2)]).title).toBe('Prima chiudi i 2 interventi scaduti');
});

it.each([
  ['2026-03-30T06:05:00.000Z', 'Oggi 08:05'],
  // Yesterday was an hour short: 24 hours ago it was still the day before.
  ['2026-03-29T06:05:00.000Z', 'Ieri 08:05'],
  ['2026-03-28T07:05:00.000Z', 'sabato 28 marzo 08:05'],
  [null, ''],
])('tells when %s was, seen after the night in which the clocks went forward', (start, text) => {
  expect(relativeStartText(start, '2026-03-29T22:30:00.000Z', ROME)).toBe(text);
});
