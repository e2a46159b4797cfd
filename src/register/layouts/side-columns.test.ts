import { expect, it } from 'vitest';
import { sideColumns } from './side-columns';

it.each([
  ['a 10-inch tablet', 8, 440, 512, 1],
  ['a low tablet', 8, 244, 410, 2],
  ['a phone, where the lines need the room', 8, 278, 390, 1],
  ['a phone on its side', 8, 266, 400, 2],
  ['before anything is measured', 8, 0, 390, 1],
])('the buttons beside the order of %s', (_, buttons, heightDp, widthDp, columns) => {
  expect(sideColumns({ buttons, heightDp, widthDp })).toBe(columns);
});
