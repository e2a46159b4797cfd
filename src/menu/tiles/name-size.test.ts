import { expect, it } from 'vitest';
import { smallerNameSize } from './name-size';

it.each([
  ['Sacripantina', 91, 14],
  ['Acciughe ripiene', 91, undefined],
  ['Prosciutto e funghi', 91, undefined],
  ['Tagliere di salumi e formaggi', 60, 13],
])('writes «%s» %i dp wide without breaking a word', (name, lineWidth, size) => {
  const smaller = smallerNameSize(name, 16, lineWidth);
  expect(smaller && Math.floor(smaller)).toBe(size);
});
