import { expect, it } from 'vitest';
import { assignableStaff, assigneesLabel, sameIds } from './assignees';
import { parseRemindDays, remindDaysInvalid } from './remind-days';

it.each<[typed: string, days: number | null, invalid: boolean]>([
  ['', null, false],
  ['  ', null, false],
  [' 12 ', 12, false],
  ['0', 0, false],
  ['7.0', 7, false],
  ['365', 365, false],
  ['366', null, true],
  ['-1', null, true],
  ['12,5', null, true],
  ['7.5', null, true],
])('reads "%s" as a reminder of %s days', (typed, days, invalid) => {
  expect(parseRemindDays(typed)).toBe(days);
  expect(remindDaysInvalid(typed)).toBe(invalid);
});

const STAFF = [
  { id: 'anna', firstName: 'Anna', lastName: 'Riva', active: true },
  { id: 'bruno', firstName: 'Bruno', lastName: null, active: false },
  { id: 'carla', firstName: 'Carla', lastName: 'Neri', active: false },
  { id: 'dino', firstName: 'Dino', lastName: 'Sala', active: true },
];

it('keeps somebody who has left in the list of what they were given to', () => {
  expect(assignableStaff(STAFF, ['bruno']).map(({ id }) => id)).toEqual(['anna', 'bruno', 'dino']);
});

it.each<[chosen: string[], label: string | null]>([
  [['gone'], null],
  [['bruno', 'anna'], 'Bruno, Anna Riva'],
  [['dino', 'gone', 'anna', 'carla'], 'Dino Sala e altri 2'],
])('calls %j by the names that are known', (chosen, label) => {
  expect(assigneesLabel(STAFF, chosen)).toBe(label);
});

it('takes the same people in another order for the same choice', () => {
  expect(sameIds(['a', 'b'], ['b', 'a'])).toBe(true);
  expect(sameIds(['a', 'b'], ['a', 'c'])).toBe(false);
});
