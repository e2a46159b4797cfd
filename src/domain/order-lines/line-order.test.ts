/*
 * Checks that lines sort with a stable tie-break, that a partial drag permutes only the named
 * lines, and that unmoved lines are not rewritten.
 */
import { expect, test } from 'vitest';
import { orderedTopLevelIds, reorderTopLevelLines, sortOrderChanges } from './line-order';

const lines = (ids: string, sortOrders = [...ids].map((_, place) => place)) =>
  [...ids].map((id, place) => ({ id, parentOrderItemId: null, sortOrder: sortOrders[place]! }));

test('lines at the same place are told apart by their ids as text', () => {
  const tied = ['k9', 'k10'].map((id) => ({ id, parentOrderItemId: null, sortOrder: 1 }));
  const modifier = { id: 'extra', parentOrderItemId: 'k9', sortOrder: 0 };
  expect(orderedTopLevelIds([...tied, modifier])).toEqual(['k10', 'k9']);
});

// For "DB", D takes B's second place and B takes D's fourth. In "EAXE" the unknown X and the
// repeated E are ignored.
test.each([
  ['DB', 'ADCBE', 'DB', ''],
  ['EAXE', 'EBCDA', 'EA', 'XE'],
])('dragging %s', (requested, sequence, mentioned, ignored) => {
  expect(reorderTopLevelLines(lines('ABCDE'), [...requested])).toEqual({
    sequence: [...sequence],
    mentioned: [...mentioned],
    ignored: [...ignored],
  });
});

// X belongs to no line, so it yields no change.
test('only lines that moved are rewritten', () => {
  expect(sortOrderChanges(lines('ABCD', [0, 1, 5, 7]), [...'ABCDX'])).toEqual([
    { id: 'C', sortOrder: 2 },
    { id: 'D', sortOrder: 3 },
  ]);
});
