import { expect, test } from 'vitest';
import { initialsOf } from './initials-of';

test.each([
  ['mario de rossi', 'MD'],
  ['#1 bar', 'B'],
  ['3 Archi', '3A'],
  ["  l'Àncora  d'oro", 'LD'],
  ['Élodie (cugina) 陳', 'É陳'],
  ['   ', '?'],
])('the initials of "%s" are %s', (name, initials) => {
  expect(initialsOf(name)).toBe(initials);
});
