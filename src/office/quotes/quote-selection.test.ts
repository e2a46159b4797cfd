import { expect, test } from 'vitest';
import type { QuoteGroup, QuoteLine } from './quote';
import { chosenLines, defaultSelection, validateSelection, type QuoteSelectionProblem } from './quote-selection';

const GROUPS: QuoteGroup[] = [
  { id: 'boiler', selection: 'select', required: true },
  { id: 'extras', selection: 'checkbox', required: true },
  { id: 'service', selection: 'checkbox', required: false },
];

const line = (id: string, groupId: string | null, defaultSelected = false, kind: QuoteLine['kind'] = 'item') => ({
  id,
  kind,
  groupId,
  defaultSelected,
});

const LINES = [
  line('note', 'extras', true, 'note'),
  line('filter', 'extras'),
  line('thermostat', 'extras'),
  line('small', 'boiler', true),
  line('large', 'boiler', true),
  line('yearly', 'service'),
  line('labour', null),
  line('orphan', 'dropped', true),
];

test('a quote proposes one line of a single choice and something of every required group', () => {
  const proposed = defaultSelection(GROUPS, LINES);
  expect(proposed).toEqual(['filter', 'small', 'labour']);
  expect(validateSelection(GROUPS, LINES, proposed)).toEqual([]);
});

test.each<[chosen: string[], problems: QuoteSelectionProblem[]]>([
  [['small', 'small', 'filter', 'thermostat', 'orphan'], []],
  [['small', 'filter', 'large'], [{ code: 'select_more_than_one', groupId: 'boiler' }]],
  [
    ['note', 'gone', 'note', 'small'],
    [
      { code: 'unknown_line', lineId: 'note' },
      { code: 'unknown_line', lineId: 'gone' },
      { code: 'group_required', groupId: 'extras' },
    ],
  ],
])('choosing %j', (chosen, problems) => {
  expect(validateSelection(GROUPS, LINES, chosen)).toEqual(problems);
});

test('the quote comes to what was chosen and what is always part of it', () => {
  expect(chosenLines(LINES, ['large', 'note']).map(({ id }) => id)).toEqual(['large', 'labour']);
});
