import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { openOrderAt } from './open-order';
import type { TableRecord } from './records';
import { isLive, liveTableAt, publishTable, tableAt } from './table';

const refuse = (rule: string) => refusal('TABLE_STRUCTURE_INVALID', rule);

export interface JoinTables {
  locationId: string;
  childIds: string[];
  name: string;
}

export function joinTables({ locationId, childIds, name }: JoinTables, context: CloudContext): TableRecord {
  if (childIds.length < 2) throw refuse('join_requires_two_children');
  if (new Set(childIds).size < childIds.length) throw refuse('join_duplicate_child');
  const children = childIds.map((id) => liveTableAt(context, locationId, id));
  const [first] = children as [TableRecord];
  if (children.some(({ floorId }) => floorId !== first.floorId)) throw refuse('join_mixed_floor');
  if (children.some(({ kind }) => kind !== 'physical')) throw refuse('join_child_not_physical');
  if (children.some(({ id }) => openOrderAt(context.state, id))) throw refuse('join_child_has_open_order');

  const joined = context.state.tables.put({
    ...first,
    ...around(children),
    id: context.clock.newId(),
    name,
    kind: 'composite',
    rotation: 0,
    shape: 'rectangle',
  });
  for (const child of children) context.state.tables.put({ ...child, coveredById: joined.id });
  publishTable(context, joined.id, ...childIds);
  return joined;
}

function around(tables: readonly TableRecord[]): Pick<TableRecord, 'height' | 'width' | 'x' | 'y'> {
  const placed = tables.filter(({ x, y }) => x !== null && y !== null);
  if (placed.length === 0) return { x: null, y: null, width: null, height: null };
  const x = Math.min(...placed.map((table) => table.x!));
  const y = Math.min(...placed.map((table) => table.y!));
  return {
    x,
    y,
    width: Math.max(...placed.map((table) => table.x! + (table.width ?? 0))) - x,
    height: Math.max(...placed.map((table) => table.y! + (table.height ?? 0))) - y,
  };
}

export interface SplitTable {
  locationId: string;
  parentId: string;
  names: string[];
}

export function splitTable({ locationId, parentId, names }: SplitTable, context: CloudContext) {
  if (names.length < 2) throw refuse('split_requires_two_names');
  const parent = liveTableAt(context, locationId, parentId);
  if (parent.kind !== 'physical') throw refusal('TABLE_NOT_ORDERABLE');
  if (openOrderAt(context.state, parentId)) throw refuse('split_parent_has_open_order');

  const width = parent.width === null ? null : parent.width / names.length;
  const parts = names.map((name, index) =>
    context.state.tables.put({
      ...parent,
      id: context.clock.newId(),
      name,
      kind: 'split_leaf',
      x: parent.x === null ? null : parent.x + index * (width ?? 0),
      width,
      splitParentId: parentId,
    }),
  );
  context.state.tables.put({ ...parent, status: 'inactive' });
  publishTable(context, parentId, ...parts.map(({ id }) => id));
  return { parent };
}

/** Undoes the join or the split that a table belongs to. */
export function dissolveComposition(
  { locationId, tableId }: { locationId: string; tableId: string },
  context: CloudContext,
) {
  const { tables } = context.state;
  const { kind, splitParentId } = liveTableAt(context, locationId, tableId);
  if (kind === 'physical') throw refuse('dissolve_not_composition');
  const gone =
    kind === 'composite' ? [tables.get(tableId)!] : tables.where('splitParentId', splitParentId).filter(isLive);
  if (gone.some(({ id }) => openOrderAt(context.state, id))) throw refuse('dissolve_has_open_order');
  const back = kind === 'composite' ? tables.where('coveredById', tableId) : tables.where('id', splitParentId!);
  if (back.length === 0) throw refuse('dissolve_orphaned_leaf');

  const archivedAt = context.nextInstant();
  for (const table of gone) tables.put({ ...table, archivedAt });
  for (const table of back) tables.put({ ...table, coveredById: null, status: 'active' });
  const uncoveredIds = back.map(({ id }) => id);
  publishTable(context, ...gone.map(({ id }) => id), ...uncoveredIds);
  return { uncoveredIds };
}

export interface SetTableStatus {
  id: string;
  locationId: string;
  status: TableRecord['status'];
}

export function setTableStatus({ id, locationId, status }: SetTableStatus, context: CloudContext): TableRecord {
  const table = tableAt(context, locationId, id);
  if (table.archivedAt) throw refuse('status_archived');
  if (openOrderAt(context.state, id)) throw refuse('status_has_open_order');
  const changed = context.state.tables.put({ ...table, status });
  publishTable(context, id);
  return changed;
}
