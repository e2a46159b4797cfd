import { expect, test } from 'vitest';
import type { FloorTableView } from './floor-table';
import { layoutSplitGroups } from './split-groups';

const table = (id: string, more?: Partial<FloorTableView>): FloorTableView => ({
  id,
  name: id,
  kind: 'physical',
  floorId: 'sala',
  hasOpenOrder: false,
  ...more,
});

test('the parts of a split table take one place among the others', () => {
  const parent = { id: 'S', name: 'S' };
  const part = (id: string) => table(id, { kind: 'split_leaf', splitParent: parent });
  const { tables, groups } = layoutSplitGroups([table('T1'), part('P2'), table('T2'), part('P1')]);
  expect(tables).toMatchObject([
    { id: 'T1', x: 40, y: 40 },
    { id: 'T2', x: 240, y: 40 },
  ]);
  expect(groups).toEqual([
    { parentId: 'S', parentName: 'S', x: 140, y: 40, width: 80, height: 80, parts: [part('P1'), part('P2')] },
  ]);
});

test('a table that is whole again stands alone, whatever it was split from', () => {
  const tables = [table('T1', { splitParent: { id: 'S', name: 'S' } })];
  expect(layoutSplitGroups(tables)).toEqual({ tables, groups: [] });
});
