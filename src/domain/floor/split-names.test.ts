import { expect, test } from 'vitest';
import { joinNames, proposeSplitNames, splitNamesToSubmit } from './split-names';

test('parts are lettered like the columns of a sheet', () => {
  const names = proposeSplitNames('T4', 703);
  expect([0, 25, 26, 27, 52, 701, 702].map((part) => names[part])).toEqual([
    'T4A',
    'T4Z',
    'T4AA',
    'T4AB',
    'T4BA',
    'T4ZZ',
    'T4AAA',
  ]);
});

test.each([
  [
    [' A ', 'B'],
    ['A', 'B'],
  ],
  [['A', 'A '], null],
  [['A', ' '], null],
  [['A'], null],
])('%j are sent as %j', (names, sent) => {
  expect(splitNamesToSubmit(names)).toEqual(sent);
});

test.each([
  [[], ''],
  [['A'], 'A'],
  [['A', 'B', 'C'], 'A, B e C'],
])('%j read "%s"', (names, text) => {
  expect(joinNames(names, 'e')).toBe(text);
});
