import type { ServerTableChange } from '../../api/operations/orders/floor';
import { TableStatus } from '../../api/schema-enums';
import { readCatalogEntity } from '../../store/catalogue/catalogue-store';
import type { CatalogTable } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';

/** What the floor plan draws of a table. */
const DRAWN = ['name', 'floorId', 'sortOrder', 'kind', 'x', 'y', 'width', 'height', 'rotation', 'shape'] as const;

/** Whether one of the tables is another than the till has it. */
export const pushedTablesNeedFloorSync = (
  db: LocalDb,
  locationId: string,
  tables: readonly ServerTableChange[],
): boolean =>
  tables.some((table) => {
    const known = readCatalogEntity(db, 'table', locationId, table.id);
    if (!isLive(table) || known === null) return isLive(table) !== (known !== null);
    const isOnKnownFloor = table.floorId == null || readCatalogEntity(db, 'floor', locationId, table.floorId) !== null;
    return !isOnKnownFloor || isChanged(table, known);
  });

const isLive = ({ status, archivedAt, coveredById }: ServerTableChange): boolean =>
  status === TableStatus.Active && archivedAt == null && coveredById == null;

function isChanged(table: ServerTableChange, known: CatalogTable): boolean {
  const isSplitOtherwise =
    known.splitParent !== undefined && (table.splitParent?.id ?? null) !== (known.splitParent?.id ?? null);
  return isSplitOtherwise || DRAWN.some((field) => (table[field] ?? null) !== (known[field] ?? null));
}
