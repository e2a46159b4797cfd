import { expect, test } from 'vitest';
import { clampToFatturaPaLimit, latin1Unrepresentable, splitFatturaPaText, toLatin1 } from './fattura-pa-text';

test.each([
  ['Caffè Straße', 'Caffè Straße', []],
  ['Caffe\u0300', 'Caffè', []],
  ['Łódź Łask Ş', '?ódz ?ask S', ['Ł']],
  ['“Bar” – l’oste… 5€™', '"Bar" - l\'oste... 5EUR(TM)', []],
  ['10\u00a0b', '10 b', []],
  ['🍕 寿', '? ?', ['🍕', '寿']],
])('%s on an invoice', (text, latin1, unrepresentable) => {
  expect(toLatin1(text)).toBe(latin1);
  expect(latin1Unrepresentable(text)).toEqual(unrepresentable);
});

test.each([
  ['Bar € 1', 5, 'Bar '],
  ['Bar € 1', 7, 'Bar €'],
  ['Caffe\u0300', 5, 'Caffe\u0300'],
  ['Caffe\u0300 €', 6, 'Caffè '],
  ['a🍕b', 2, 'a🍕'],
])('%j cut to %d characters', (text, max, kept) => {
  expect(clampToFatturaPaLimit(text, max)).toBe(kept);
});

test('splits a long reason into pieces', () => {
  expect(splitFatturaPaText('Pasto €', 4)).toEqual(['Past', 'o EU', 'R']);
  expect(splitFatturaPaText('', 4)).toEqual([]);
  expect(() => splitFatturaPaText('Pasto', 0)).toThrow(RangeError);
});
