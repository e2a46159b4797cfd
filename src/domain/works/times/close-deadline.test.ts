import { expect, test } from 'vitest';
import { closeDeadlineOf, isCloseBlocked } from './close-deadline';

const ROME = 'Europe/Rome';
const work = {
  plannedStartAt: '2026-03-02T07:00:00.000Z',
  plannedEndAt: '2026-03-02T09:00:00.000Z',
  createdAt: '2026-02-20T10:00:00.000Z',
};

test.each([
  ['the end', {}, '2026-03-05T09:00:00.000Z'],
  ['the start, without an end', { plannedEndAt: null }, '2026-03-05T07:00:00.000Z'],
  ['the creation of a late record', { createdAt: '2026-03-04T10:00:00.000Z' }, '2026-03-07T10:00:00.000Z'],
  ['an end before the clocks move forward', { plannedEndAt: '2026-03-27T08:00:00Z' }, '2026-03-30T07:00:00.000Z'],
  ['an end before they move back', { plannedEndAt: '2026-10-23T09:00:00+02:00' }, '2026-10-26T08:00:00.000Z'],
  ['the end, when nobody can read the creation', { createdAt: '' }, '2026-03-05T09:00:00.000Z'],
  ['nothing that nobody can read', { plannedEndAt: 'domani' }, null],
  ['nothing without a plan', { plannedStartAt: null, plannedEndAt: null }, null],
])('three days count from %s', (_, change, deadline) => {
  expect(closeDeadlineOf({ ...work, ...change }, [], ROME)).toBe(deadline);
});

const extension = (newDay: string, decidedDay: string | null, status?: string) => ({
  status,
  newDeadlineAt: `2026-03-${newDay}T09:00:00.000Z`,
  decidedAt: decidedDay && `2026-03-${decidedDay}T12:00:00.000Z`,
});

test.each([
  ['granted', [extension('10', '04', 'granted')], '10'],
  ['decided last, though it grants less', [extension('10', '05'), extension('20', '04')], '10'],
  ['decided last for a day that is too early to count', [extension('20', '04'), extension('04', '05')], '05'],
  ['decided after one that nobody can date', [extension('20', '?'), extension('10', '04')], '10'],
  [
    'refused, asked for or undecided',
    [extension('10', '04', 'rejected'), extension('10', '04', 'requested'), extension('10', null)],
    '05',
  ],
])('an extension %s', (_, extensions, day) => {
  expect(closeDeadlineOf(work, extensions, ROME)).toBe(`2026-03-${day}T09:00:00.000Z`);
});

test('a missing zone is a fault, even of a work without a plan', () => {
  expect(() => closeDeadlineOf({ ...work, plannedStartAt: null, plannedEndAt: null }, [], '')).toThrow(RangeError);
});

test.each([
  ['in_progress', null, '2026-03-05T09:00:00.001Z', true],
  ['in_progress', null, '2026-03-05T09:00:00.000Z', false],
  ['in_progress', '2026-03-03T09:00:00.000Z', '2026-04-01T09:00:00.000Z', false],
  ['done', null, '2026-04-01T09:00:00.000Z', false],
])('a work that is %s, archived %s, blocks at %s: %s', (status, archivedAt, now, blocked) => {
  expect(isCloseBlocked({ status, archivedAt }, '2026-03-05T09:00:00.000Z', now)).toBe(blocked);
});
