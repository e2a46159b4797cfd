import { expect, test } from 'vitest';
import { planRouteDrop } from './route-drop';

const at = (time: string) => `2026-03-07T${time}:00.000Z`;
const stop = (id: string, start: string | null, end: string | null = null) => ({
  id,
  plannedStartAt: start && at(start),
  plannedEndAt: end && at(end),
});

const nine = stop('c', '09:00');
const ten = stop('f', '10:00');
const alsoNine = stop('g', '09:00');
const unplanned = stop('u', null);

const moved = { keepsOrder: true, unchanged: false };
const kept = { keepsOrder: true, unchanged: true };

test.each([
  ['at the head', [nine, ten], stop('x', '11:00', '12:30'), 0, stop('x', '08:59', '10:29'), moved],
  ['in between', [nine, ten], stop('x', '11:00', '12:30'), 1, stop('x', '09:01', '10:31'), moved],
  ['far beyond the end', [nine, ten], stop('x', '08:00'), 9, stop('x', '10:01'), moved],
  [
    'where it already is',
    [nine, stop('x', '09:30', '09:40'), ten],
    stop('x', '09:30', '09:40'),
    1,
    stop('x', '09:30', '09:40'),
    kept,
  ],
  ['between two at one time, its id fitting', [nine, alsoNine], stop('d', '11:00'), 1, stop('d', '09:00'), moved],
  [
    'between two at one time, its id not',
    [nine, alsoNine],
    stop('x', '11:00'),
    1,
    stop('x', '09:01'),
    { ...moved, keepsOrder: false },
  ],
  ['after one without a time', [unplanned], stop('x', '11:00'), 1, stop('x', '11:00'), { ...kept, keepsOrder: false }],
  ['for the first time, before its end', [nine, ten], stop('x', null, '09:30'), 1, stop('x', '09:01', '09:30'), moved],
  ['for the first time, after its end', [nine, ten], stop('x', null, '08:30'), 1, stop('x', '09:01'), moved],
])('a stop dropped %s', (_, stops, dropped, position, { plannedStartAt, plannedEndAt }, outcome) => {
  expect(planRouteDrop(stops, dropped, position)).toEqual({ plannedStartAt, plannedEndAt, ...outcome });
});
