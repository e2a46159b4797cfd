import { readFloors, readTables } from '../../../store/catalogue/readers/places';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrder } from '../../../store/orders/work-order';
import { readSelectedTerminalId } from '../../../store/settings/session-choice';

/** The till that prints a sheet, and where its dishes go. */
export interface TicketContext {
  terminalId: string;
  floorName: string | null;
  tableName: string | null;
}

/** Null on a device that is no till yet. */
export function readTicketContext(db: LocalDb, { locationId, tableId }: WorkOrder): TicketContext | null {
  const terminalId = readSelectedTerminalId(db);
  if (!terminalId) return null;
  const table = readTables(db, locationId).find(({ id }) => id === tableId);
  const floor = readFloors(db, locationId).find(({ id }) => id === table?.floorId);
  return { terminalId, floorName: floor?.name ?? null, tableName: table?.name ?? null };
}
