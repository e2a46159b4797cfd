import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import type { CloudState } from '../state';
import { openOrderAt } from './open-order';
import type { TableRecord } from './records';

export function tableAt({ state }: CloudContext, locationId: string, id: string): TableRecord {
  const table = state.tables.get(id);
  if (table?.locationId !== locationId) throw refusal('TABLE_NOT_ORDERABLE');
  return table;
}

/** A guest can sit there: it is in service and neither part of a joined table nor split into others. */
export const isLive = ({ status, archivedAt, coveredById }: TableRecord) =>
  status === 'active' && archivedAt === null && coveredById === null;

export function liveTableAt(context: CloudContext, locationId: string, id: string): TableRecord {
  const table = tableAt(context, locationId, id);
  if (!isLive(table)) throw refusal('TABLE_NOT_ORDERABLE');
  return table;
}

export const tableView = (state: CloudState, table: TableRecord) => ({
  ...table,
  activeOrderId: () => openOrderAt(state, table.id)?.id ?? null,
  splitParent: () => {
    const parent = state.tables.get(table.splitParentId);
    return parent ? tableView(state, parent) : null;
  },
});

export function publishTable({ state, publish }: CloudContext, ...ids: string[]): void {
  for (const id of ids) {
    const table = state.tables.get(id)!;
    publish('tableUpdated', table.locationId, tableView(state, table));
  }
}
