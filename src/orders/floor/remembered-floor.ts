import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import type { WorkOrder } from '../../store/orders/work-order';
import { tabOfFloor } from './plan/floor-plan';

let lastTab: string | null = null;

/** The tab that the floor opens on, for as long as the app runs. */
export const rememberedFloor = (): string | null => lastTab;

export function rememberFloor(tabId: string): void {
  lastTab = tabId;
}

/** Whoever comes back from an order finds the floor of its table. */
export function rememberFloorOfTable(db: LocalDb, order: Pick<WorkOrder, 'locationId' | 'tableId'> | null): void {
  const table = order && readTables(db, order.locationId).find(({ id }) => id === order.tableId);
  if (table) rememberFloor(tabOfFloor(table.floorId));
}
