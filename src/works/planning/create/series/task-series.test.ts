import { expect, it } from 'vitest';
import {
  buildTaskSeriesInput,
  DEFAULT_TASK_SERIES,
  seriesEndDayToInstant,
  seriesSummary,
  type TaskSeriesDraft,
} from './task-series';

const ROME = 'Europe/Rome';
const BOILER = {
  title: ' Caldaia ',
  instructions: ' ',
  start: { day: '2026-03-07', minutes: 600 },
  end: null,
  assignedStaffIds: [],
  remind: '400',
  checklistTemplateId: null,
};
const build = (series: Partial<TaskSeriesDraft>, draft = {}) =>
  buildTaskSeriesInput({ ...BOILER, ...draft }, { ...DEFAULT_TASK_SERIES, ...series }, ROME);

const UNTIL = { endMode: 'date' } as const;

it.each<[what: string, series: Partial<TaskSeriesDraft>, draft: object, problem: string]>([
  ['no start', {}, { start: null }, 'start_missing'],
  ['every 1.5 weeks', { interval: '1.5' }, {}, 'interval_invalid'],
  ['every "" weeks', { interval: ' ' }, {}, 'interval_invalid'],
  ['an end at the start', {}, { end: BOILER.start }, 'duration_invalid'],
  ['no time at all', { count: '0' }, {}, 'count_invalid'],
  ['201 times', { count: '201' }, {}, 'count_over_cap'],
  ['no last day', UNTIL, {}, 'end_date_missing'],
  ['the 31st of February', { ...UNTIL, endDate: '2027-02-31' }, {}, 'end_date_missing'],
  ['a last day before the first', { ...UNTIL, endDate: '2026-03-06' }, {}, 'end_date_before_start'],
])('refuses a series with %s', (_what, series, draft, problem) => {
  expect(build(series, draft)).toEqual({ ok: false, problem });
});

it('sends only what was said about a series', () => {
  const rule = { startAt: '2026-03-07T09:00:00.000Z', frequency: 'weekly', interval: 3 };
  expect(build({ interval: ' 3 ', count: '200' })).toEqual({
    ok: true,
    input: { rule: { ...rule, endMode: 'count', count: 200 }, template: { title: 'Caldaia' } },
  });
  const overnight = { end: { day: '2026-03-08', minutes: 60 }, assignedStaffIds: ['anna'], remind: '0' };
  expect(build({ ...UNTIL, interval: '3', endDate: '2026-03-07' }, overnight)).toEqual({
    ok: true,
    input: {
      rule: { ...rule, endMode: 'date', durationMinutes: 900, endDate: '2026-03-07T12:00:00.000Z' },
      template: { title: 'Caldaia', assignedStaffIds: ['anna'], remindDaysBefore: 0 },
    },
  });
});

it('ends a series within the last day, also on the far sides of the date line', () => {
  const endIn = (timeZone: string) => seriesEndDayToInstant('2025-03-31', timeZone);
  expect(endIn('Pacific/Kiritimati')).toBe('2025-03-31T00:00:00.000Z');
  expect(endIn('Etc/GMT+12')).toBe('2025-03-31T12:00:00.000Z');
});

it('tells what a series creates', () => {
  const dates = ['2026-03-07T23:30:00.000Z', '2026-03-14T23:30:00.000Z'];
  expect(seriesSummary(dates, ROME)).toBe(
    'Verranno create 2 mansioni. Da domenica 8 marzo 2026 a domenica 15 marzo 2026.',
  );
  expect(seriesSummary(dates.slice(1), ROME)).toBe('Verrà creata 1 mansione, domenica 15 marzo 2026.');
});
