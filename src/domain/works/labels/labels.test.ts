import { expect, it } from 'vitest';
import * as days from './day-labels';
import { dayAndTimesLabel, hoursLabel, periodsLabel, timeRangeLabel, whenLabel } from './time-labels';
import {
  addressLine,
  contractLabel,
  splitInstructions,
  staffNamesLabel,
  workTitle,
  workTitleParts,
} from './work-labels';

const ROME = 'Europe/Rome';

it('names a day', () => {
  const labels = [days.dayHeading, days.shortDayLabel, days.longDayLabel, days.numericDayLabel, days.monthTitle];
  expect(labels.map((label) => label('2025-03-03'))).toEqual([
    'lunedì 3 marzo',
    '3 mar',
    'lunedì 3 marzo 2025',
    'lunedì 03/03/2025',
    'Marzo 2025',
  ]);
  expect(days.weekdayLetter('2025-03-30')).toBe('D');
});

it.each([
  ['2025-03-03T07:00:00.000Z', '2025-03-03', 'Oggi · 08:00'],
  ['2025-03-04T07:00:00.000Z', '2025-03-03', 'Domani · 08:00'],
  ['2025-03-02T07:00:00.000Z', '2025-03-03', 'Dom 2 · 08:00'],
  ['2025-03-07T07:15:00.000Z', '2025-03-03', 'Ven 7 · 08:15'],
  ['2025-04-02T06:00:00.000Z', '2025-03-03', 'Mer 2 apr · 08:00'],
  ['2026-01-05T07:00:00.000Z', '2025-03-03', 'Lun 5 gen 2026 · 08:00'],
  ['2026-01-01T07:00:00.000Z', '2025-12-31', 'Domani · 08:00'],
  [null, '2025-03-03', 'Da pianificare'],
])('tells when %s is, seen on %s', (start, today, label) => {
  expect(whenLabel(start, `${today}T12:00:00.000Z`, ROME)).toBe(label);
});

it('shows from when to when, past midnight too', () => {
  const [start, end] = ['2025-03-03T21:00:00.000Z', '2025-03-04T00:00:00.000Z'];
  expect(timeRangeLabel(start, end, ROME)).toBe('22:00 – 01:00');
  expect(timeRangeLabel(start, null, ROME)).toBe('22:00');
  expect(timeRangeLabel(null, end, ROME)).toBe('Da pianificare');
  expect(timeRangeLabel('2025-03-07T13:00:00.000Z', '2025-03-08T11:00:00.000Z', ROME)).toBe('14:00 – 8 mar 12:00');
});

it.each([
  ['04', 'Oggi 09:00 – 10:00'],
  ['03', 'Ieri 09:00 – 10:00'],
  ['02', '2 mar 09:00 – 10:00'],
])('names the day of hours to choose from (%s)', (day, label) => {
  const period = { startAt: `2025-03-${day}T08:00:00Z`, endAt: `2025-03-${day}T09:00:00Z` };
  expect(dayAndTimesLabel(period, ROME, '2025-03-04T12:00:00Z')).toBe(label);
});

it('lists periods in their order, with each day that isn’t today', () => {
  const period = (day: string, hour: string) => ({ startAt: `${day}T${hour}:00:00Z`, endAt: `${day}T${hour}:30:00Z` });
  const [morning, noon] = [period('2025-03-04', '08'), period('2025-03-04', '11')];
  // In Rome it is tomorrow already.
  const [today, tomorrow] = ['2025-03-03T23:30:00Z', '2025-03-04T23:30:00Z'];
  expect(periodsLabel([noon, morning], ROME, today)).toBe('09:00 – 09:30, 12:00 – 12:30');
  expect(periodsLabel([noon, morning], ROME, tomorrow)).toBe('4 mar 09:00 – 09:30, 12:00 – 12:30');
  expect(periodsLabel([noon, period('2025-03-03', '08')], ROME, today)).toBe(
    '3 mar 09:00 – 09:30, 4 mar 12:00 – 12:30',
  );
});

it.each([
  [5400, '1 h 30 min'],
  [3600, '1 h'],
  [3599, '1 h'],
  [30, '1 min'],
  [29, '0 min'],
  [0, '—'],
  [null, '—'],
])('writes %s seconds as "%s"', (seconds, label) => {
  expect(hoursLabel(seconds)).toBe(label);
});

it('calls a work by its title, by what is to be done, or by its number', () => {
  const work = { title: ' ', instructions: 'Spina che perde \nChiedere di Gino', kind: 'INTERVENTION', number: 42 };
  expect(workTitle({ ...work, title: ' Spina ' })).toBe('Spina');
  expect(workTitle(work)).toBe('Spina che perde');
  expect(workTitle({ ...work, instructions: '\nChiedere di Gino' })).toBe('Intervento n. 42');
  expect(workTitle({ ...work, instructions: null, kind: 'TASK', number: null })).toBe('Mansione');
  expect(workTitleParts(work)).toEqual({ title: 'Spina che perde', description: 'Chiedere di Gino' });
  expect(workTitleParts({ ...work, title: 'Spina' }).description).toBe('Spina che perde \nChiedere di Gino');
  expect(splitInstructions(null)).toEqual({ title: '', description: '' });
});

it('leaves out of a label what nobody has written', () => {
  expect(addressLine({ street: 'Via Roma', houseNumber: '12', city: 'Milano' })).toBe('Via Roma 12, Milano');
  expect(addressLine({ street: ' ', houseNumber: '12', city: null })).toBe('12');
  expect(addressLine({ street: '', houseNumber: null, city: '' })).toBeNull();
  expect(
    staffNamesLabel([
      { firstName: 'Gino', lastName: null },
      { firstName: '', lastName: '' },
    ]),
  ).toBe('Gino');
  expect(staffNamesLabel([])).toBeNull();
  expect(contractLabel({ number: '12', name: 'Manutenzione' })).toBe('Contratto n. 12 · Manutenzione');
  expect(contractLabel({ number: '12', name: null })).toBe('Contratto n. 12');
  expect(contractLabel({ number: ' ', name: 'Manutenzione' })).toBe('Manutenzione');
  expect(contractLabel({ number: null, name: '' })).toBeNull();
});
