import { expect, it } from 'vitest';
import { typedDay, typedMinutes } from './typed-time';

it.each([
  ['23', '2026-12-23'],
  ['3/2', '2027-02-03'],
  ['3.2.26', '2026-02-03'],
  ['512', '2026-12-05'],
  ['241226', '2026-12-24'],
  ['24122027', '2027-12-24'],
  ['29/2', '2028-02-29', '2028-01-10'],
  ['31/12', '2026-12-31', '2027-01-02'],
  ['30/2', null],
  ['24/12/2', null],
  ['24/12/202', null],
  ['1/2/3/4', null],
  ['domani', null],
  ['', null],
])('somebody who types the day «%s» means %s', (text, day, near = '2026-12-24') => {
  expect(typedDay(text, near)).toBe(day);
});

it.each([
  ['9', 540],
  ['930', 570],
  ['0930', 570],
  ['9:30', 570],
  [' 17.05 ', 1025],
  ['0', 0],
  ['24', null],
  ['9:3', null],
  ['1260', null],
  ['9.30.00', null],
  ['', null],
])('somebody who types the time «%s» means minute %s', (text, minutes) => {
  expect(typedMinutes(text)).toBe(minutes);
});
