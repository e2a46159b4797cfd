import type { TableKind, TableShape, TableStatus } from '../../../src/api/schema-enums';
import type { TimeRange } from '../identity/records';
import { Records } from '../records';

/** Holds when every part that is given holds. */
export interface ScheduleRule {
  /** Sunday is 0. */
  readonly daysOfWeek: readonly number[] | null;
  readonly timeRange: TimeRange | null;
  readonly dateRange: { readonly from: string | null; readonly to: string | null } | null;
}

export interface FloorRecord {
  readonly id: string;
  readonly locationId: string;
  readonly name: string;
  readonly sortOrder: number;
  readonly schedule: readonly ScheduleRule[] | null;
}

/** Which order a table holds is the orders' affair: see `orders/`. */
export interface TableRecord {
  readonly id: string;
  readonly locationId: string;
  readonly floorId: string | null;
  readonly name: string;
  readonly status: TableStatus;
  readonly sortOrder: number;
  readonly kind: TableKind;
  readonly x: number | null;
  readonly y: number | null;
  readonly width: number | null;
  readonly height: number | null;
  readonly rotation: number | null;
  readonly shape: TableShape | null;
  readonly schedule: readonly ScheduleRule[] | null;
  readonly archivedAt: string | null;
  /** The joined table that this one is now part of. */
  readonly coveredById: string | null;
  /** The table that this one was split from. */
  readonly splitParentId: string | null;
}

export const floorRecords = () => ({
  floors: new Records<FloorRecord>(),
  tables: new Records<TableRecord>(),
});
