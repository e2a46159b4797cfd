import { expect, it } from 'vitest';
import type { RemoteSegment } from '../../../../api/operations/works/works';
import { personName, whenLines } from '../section-kit/section-texts';
import { durationLabel, hourRows, timeStamp } from './history/history-texts';
import { hourBankOverrunAction, hourBankOverrunText } from './services/line-texts';

const ROME = 'Europe/Rome';

it('calls a contact by name, and a company without one by its own', () => {
  const names = [
    { firstName: 'Ada', lastName: ' ', denomination: 'Bar Sport' },
    { firstName: ' ', lastName: null, denomination: ' Bar Sport ' },
    { firstName: null, lastName: null },
  ];
  expect(names.map(personName)).toEqual(['Ada', 'Bar Sport', '']);
});

it('tells the day of a work in full, with the year', () => {
  const start = '2025-03-07T23:30:00.000Z';
  expect(whenLines({ plannedStartAt: start, plannedEndAt: null }, ROME)).toEqual({
    day: 'sabato 8 marzo 2025',
    range: '00:30',
  });
  expect(whenLines({ plannedStartAt: null, plannedEndAt: start }, ROME)).toEqual({
    day: 'Da pianificare',
    range: null,
  });
});

it.each([
  ['0.00', '1.0', 'Il pacchetto è esaurito: 1 ora da fatturare', 'Metti da fatturare'],
  ['-1', '2.50', 'Il pacchetto è esaurito: 2,5 ore da fatturare', 'Metti da fatturare'],
  ['1.00', '2', 'Nel pacchetto resta 1 ora: 1 inclusa, 2 da fatturare', 'Dividi in due righe'],
  ['0.5', '2', 'Nel pacchetto restano 0,5 ore: 0,5 incluse, 2 da fatturare', 'Dividi in due righe'],
])('says with %s hours left what becomes of %s more', (availableHours, billableHours, text, action) => {
  const overrun = { availableHours, billableHours };
  expect([hourBankOverrunText(overrun), hourBankOverrunAction(overrun)]).toEqual([text, action]);
});

it('lists the hours by the location’s days, the latest first', () => {
  const worked = (id: string, startAt: string, endAt: string) =>
    ({ id, startAt, endAt, staffMemberId: id === 'far' ? 'gone' : 'anna' }) as RemoteSegment;
  const segments = [
    worked('far', '2025-02-28T08:00:00Z', '2025-02-28T07:00:00Z'),
    worked('yesterday', '2025-03-06T22:30:00Z', '2025-03-07T00:00:00Z'),
    worked('today', '2025-03-06T23:30:00Z', '2025-03-07T00:00:00Z'),
  ];
  const rows = hourRows({ segments, lines: [] }, new Map([['anna', 'Anna']]), '2025-03-07T11:00:00Z', ROME);
  expect(rows.map(({ day, range, duration, who }) => [day, range, duration, who])).toEqual([
    ['Oggi', '00:30 – 01:00', '0 h 30 m', 'Anna'],
    ['Ieri', '23:30 – 01:00', '1 h 30 m', 'Anna'],
    ['Venerdì 28 febbraio', '09:00 – 08:00', '0 h 0 m', ''],
  ]);
  expect([durationLabel(89), durationLabel(3599), durationLabel(-60)]).toEqual(['0 h 1 m', '1 h 0 m', '0 h 0 m']);
  expect([timeStamp('2025-03-07T08:30:00Z', ROME), timeStamp('mai', ROME)]).toEqual(['7 mar 2025, 09:30', '']);
});
