import { beforeEach, expect, it } from 'vitest';
import {
  PosDissolveCompositionDocument,
  PosFloorTablesDocument,
  PosJoinTablesDocument,
  PosSetTableStatusDocument,
  PosSplitTableDocument,
} from '../../../src/api/operations/orders/floor';
import { askAs } from '../ask-as';
import { createCloud } from '../cloud';
import { osteria } from '../demo/osteria';

const AT = { locationId: 'porto' };
const table = (name: string) => `porto-tavolo-${name}`;

let ask: ReturnType<typeof askAs>;
beforeEach(() => void (ask = askAs(createCloud(osteria()), 'luca')));

const room = () => ask(PosFloorTablesDocument, AT).data!.floorsWithTables[0]!.tables;
const named = (name: string) => room().find((each) => each.name === name);

it('joins tables into one that covers their place, and takes them apart again', () => {
  const before = room();
  const input = { ...AT, childIds: [table('1'), table('2')], name: '1+2' };
  const { id } = ask(PosJoinTablesDocument, { input }).data!.joinTables;
  expect(room().map(({ name }) => name)).not.toContain('1');
  expect(named('1+2')).toMatchObject({ id, kind: 'composite', x: 40, y: 40, width: 270, height: 90 });

  const undone = ask(PosDissolveCompositionDocument, { input: { ...AT, tableId: id } });
  expect(undone.data!.dissolveComposition.uncoveredIds).toEqual([table('1'), table('2')]);
  expect(room()).toEqual(before);
});

it('splits a table into parts beside each other, and any part brings the whole back', () => {
  const before = room();
  ask(PosSplitTableDocument, { input: { ...AT, parentId: table('3'), names: ['3A', '3B'] } });
  expect(named('3')).toBeUndefined();
  expect([named('3A')!.x, named('3B')!.x]).toEqual([360, 415]);

  ask(PosDissolveCompositionDocument, { input: { ...AT, tableId: named('3B')!.id } });
  expect(room()).toEqual(before);
});

it('refuses what the room does not allow', () => {
  const join = (childIds: string[]) => ask(PosJoinTablesDocument, { input: { ...AT, childIds, name: 'x' } }).refusal;
  expect(join([table('1'), table('1')])).toMatchObject({ rule: 'join_duplicate_child' });
  expect(join([table('1'), table('v1')])).toMatchObject({ rule: 'join_mixed_floor' });
  expect(join([table('1'), 'boccadasse-tavolo-2'])).toMatchObject({ code: 'TABLE_NOT_ORDERABLE' });
  ask(PosSetTableStatusDocument, { input: { ...AT, id: table('2'), status: 'inactive' } });
  expect(join([table('1'), table('2')])).toMatchObject({ code: 'TABLE_NOT_ORDERABLE' });
  expect(ask(PosDissolveCompositionDocument, { input: { ...AT, tableId: table('1') } }).refusal).toMatchObject({
    rule: 'dissolve_not_composition',
  });
});
