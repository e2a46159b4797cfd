import { expect, it } from 'vitest';
import { elapsedText } from './elapsed-text';

const MINUTE = 60_000;

it.each([
  [-MINUTE, 'adesso'],
  [MINUTE - 1, 'adesso'],
  [MINUTE, 'da 1 min'],
  [60 * MINUTE, 'da 1 ora'],
  [47 * 60 * MINUTE, 'da 1 giorno'],
  [48 * 60 * MINUTE, 'da 2 giorni'],
  [NaN, null],
])('after %d ms reads %s', (ms, text) => {
  expect(elapsedText(new Date(0), new Date(ms))).toBe(text);
});
