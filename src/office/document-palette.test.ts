import { expect, test } from 'vitest';
import { documentPalette } from './document-palette';

const LIGHT = '#FFFFFF';
const DARK = '#1C252E';

test.each([
  [undefined, '#454F5B', LIGHT, '#454F5B'],
  ['red', '#454F5B', LIGHT, '#454F5B'],
  ['#FC0', '#454F5B', LIGHT, '#454F5B'],
  [' #ffcc00 ', '#FFCC00', DARK, '#C79F00'],
  ['#FFFFFF', '#FFFFFF', DARK, '#A3A3A3'],
  ['#999999', '#999999', LIGHT, '#999999'],
])('a document in %s', (color, accent, onAccent, label) => {
  expect(documentPalette(color)).toEqual({ accent, onAccent, label });
});
