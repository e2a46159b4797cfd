import type {
  FloorTablesAnswer,
  ServerSplitParent,
  ServerTable,
  TableSplitParentsAnswer,
} from '../../../api/operations/orders/floor';
import type { LocalDb } from '../../local-db';
import { replaceCatalog } from '../catalogue-store';

/** The table that each one was split from, null for a table that was not. */
export type SplitParents = ReadonlyMap<string, ServerSplitParent | null>;

export const splitParentsOf = ({ floorsWithTables, unassignedTables }: TableSplitParentsAnswer): SplitParents =>
  new Map(
    [...floorsWithTables.flatMap(({ tables }) => tables), ...unassignedTables].map(({ id, splitParent }) => [
      id,
      splitParent && toSplitParent(splitParent),
    ]),
  );

const toSplitParent = ({ id, name, x, y, width, height }: ServerSplitParent): ServerSplitParent => ({
  id,
  name,
  x: x ?? null,
  y: y ?? null,
  width: width ?? null,
  height: height ?? null,
});

let questions = 0;
const latestWritten = new WeakMap<LocalDb, Map<string, number>>();

/**
 * Call this before asking for the floor, and its result when writing the answer: false when the till has a later answer
 * already. A whole catalogue may be on its way for so long that somebody has split a table and read the floor anew.
 */
export function startFloorQuestion(db: LocalDb, locationId: string): () => boolean {
  const question = ++questions;
  return () => {
    const written = latestWritten.get(db) ?? new Map<string, number>();
    if (question < (written.get(locationId) ?? 0)) return false;
    latestWritten.set(db, written.set(locationId, question));
    return true;
  };
}

export function writeFloorTables(
  db: LocalDb,
  locationId: string,
  { floorsWithTables, unassignedTables }: FloorTablesAnswer,
  splitParents: SplitParents | null,
  syncedAt: string,
): void {
  const tables = new Map<string, ServerTable>();
  for (const floor of floorsWithTables) for (const table of floor.tables) tables.set(table.id, table);
  for (const table of unassignedTables) tables.set(table.id, table);

  db.transaction(() => {
    replaceCatalog(
      db,
      'floor',
      locationId,
      floorsWithTables.map(({ id, name, sortOrder, schedule }) => ({
        id,
        payload: { id, name, sortOrder, schedule: schedule ?? null },
      })),
      syncedAt,
    );
    replaceCatalog(
      db,
      'table',
      locationId,
      Array.from(tables.values(), (table) => ({
        id: table.id,
        payload: splitParents ? { ...table, splitParent: splitParents.get(table.id) ?? null } : table,
      })),
      syncedAt,
    );
  });
}
