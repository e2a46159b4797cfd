import { expect, it } from 'vitest';
import type { WorkListFilter } from '../../../domain/works/lists/work-list-filter';
import {
  calendarFormState,
  effectiveKind,
  INITIAL_VIEW_FILTER,
  listFormState,
  type DayChoice,
  type StatusChoice,
} from './view-filter';

/** A Thursday. */
const TODAY = '2026-12-31';
const OPEN = ['to_schedule', 'scheduled', 'in_progress', 'on_hold'];
const WEEK = { from: '2026-12-28', to: '2027-01-03' };

const asked = ({ from, to, statuses, overdue }: WorkListFilter) => ({ from, to, statuses, overdue });

it.each<[StatusChoice, DayChoice, Partial<WorkListFilter>]>([
  ['all', 'all', { statuses: OPEN as WorkListFilter['statuses'] }],
  ['all', 'today', { from: TODAY, to: TODAY }],
  ['all', 'tomorrow', { from: '2027-01-01', to: '2027-01-01' }],
  ['all', 'unplanned', {}],
  ['overdue', 'week', { overdue: true, ...WEEK }],
  ['done', 'all', { statuses: ['done'] }],
])('the list of «%s» on «%s» asks for what belongs there', (choice, day, filter) => {
  const state = listFormState({ ...INITIAL_VIEW_FILTER, choice, day }, TODAY);
  expect(asked(state)).toEqual({ from: '', to: '', statuses: [], overdue: false, ...filter });
});

it('the calendar shows every status, and its own days', () => {
  const state = calendarFormState({ ...INITIAL_VIEW_FILTER, day: 'today', search: 'spina' }, WEEK);
  expect(state).toMatchObject({ ...WEEK, statuses: [], search: 'spina' });
});

it.each([
  [true, true, 'interventions'],
  [false, true, 'tasks'],
  [true, false, 'interventions'],
  [false, false, 'interventions'],
])('who reads interventions (%s) and tasks (%s) sees %s', (readInterventions, readTasks, kind) => {
  expect(effectiveKind('interventions', { readInterventions, readTasks })).toBe(kind);
});
