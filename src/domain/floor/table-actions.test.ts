import { expect, test } from 'vitest';
import type { FloorTableView } from './floor-table';
import { gridNotes, planSplitUndo, planTableActions } from './table-actions';

const table = (id: string, more?: Partial<FloorTableView>): FloorTableView => ({
  id,
  name: id,
  kind: 'physical',
  floorId: 'sala',
  hasOpenOrder: false,
  ...more,
});
const part = (id: string, more?: Partial<FloorTableView>) =>
  table(id, { kind: 'split_leaf', splitParent: { id: 'T9', name: 'T9' }, ...more });
const free = table('T1');
const busy = { hasOpenOrder: true };

type Notes = [action: string | null, block: string][];

test.each<[string, FloorTableView, others: FloorTableView[], online: boolean, notes: Notes]>([
  ['free beside a free one', free, [table('T2')], true, []],
  ['free but offline', free, [table('T2')], false, [[null, 'offline']]],
  [
    'alone in its room',
    free,
    [table('T2', { floorId: 'terrazza' }), table('T3', busy)],
    true,
    [['join', 'no_partner']],
  ],
  [
    'alone and offline',
    free,
    [],
    false,
    [
      ['join', 'no_partner'],
      ['split', 'offline'],
      ['out_of_service', 'offline'],
    ],
  ],
  ['with an open order', table('T1', busy), [], false, [[null, 'has_open_order']]],
  ['joined', table('T1', { kind: 'composite' }), [table('T2')], true, [[null, 'not_plain']]],
])('%s', (_, target, others, online, notes) => {
  const plan = planTableActions(target, [target, ...others], { online });
  expect(gridNotes(plan).map(({ action, block }) => [action, block])).toEqual(notes);
});

test.each<[string, FloorTableView, others: FloorTableView[], online: boolean, undo: object | null]>([
  ['plain', free, [], true, null],
  ['parts all free', part('A'), [part('B'), table('T2', busy)], true, { block: null, busyPartName: null }],
  ['parts free but offline', part('A'), [part('B')], false, { block: 'offline', busyPartName: null }],
  ['another part busy', part('A'), [part('B', busy)], false, { block: 'part_busy', busyPartName: 'B' }],
  ['this part is named first', part('B', busy), [part('A', busy)], true, { block: 'part_busy', busyPartName: 'B' }],
  [
    'joined and busy',
    table('T1', { kind: 'composite', ...busy }),
    [],
    true,
    { block: 'has_open_order', busyPartName: null },
  ],
])('undo, %s', (_, target, others, online, undo) => {
  const plan = planTableActions(target, [...others, target], { online });
  expect(plan.undo).toEqual(undo && { enabled: !('block' in undo && undo.block), ...undo });
});

test('a split is undone once no part has an order', () => {
  expect(planSplitUndo([part('A', busy), part('B'), part('C', busy)], { online: false })).toEqual({
    enabled: false,
    block: 'part_busy',
    busyPartNames: ['A', 'C'],
  });
  expect(planSplitUndo([part('A')], { online: true })).toEqual({ enabled: true, block: null, busyPartNames: [] });
});
