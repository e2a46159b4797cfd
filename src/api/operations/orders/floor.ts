import type { TableKind, TableShape, TableStatus } from '../../schema-enums';
import type { Selection } from '../../fields-of';
import { operation } from '../../operation';

/** In use when every part that is given holds; of several rules one is enough. */
export interface ServerScheduleRule {
  /** Sunday is 0. */
  daysOfWeek: number[] | null;
  timeRange: { start: string; end: string } | null;
  dateRange: { from: string | null; to: string | null } | null;
}

interface TablePlace {
  x: number | null;
  y: number | null;
  width: number | null;
  height: number | null;
}

export interface ServerTable extends TablePlace {
  id: string;
  name: string;
  sortOrder: number;
  /** Null for a table on no floor. */
  floorId: string | null;
  kind: TableKind;
  activeOrderId: string | null;
  rotation: number | null;
  shape: TableShape | null;
  schedule: ServerScheduleRule[] | null;
}

export interface ServerFloor {
  id: string;
  name: string;
  sortOrder: number;
  schedule: ServerScheduleRule[] | null;
  tables: ServerTable[];
}

export interface FloorTablesAnswer {
  floorsWithTables: ServerFloor[];
  unassignedTables: ServerTable[];
}

const SCHEDULE: Selection<{ schedule: ServerScheduleRule[] | null }> = {
  schedule: { daysOfWeek: true, timeRange: { start: true, end: true }, dateRange: { from: true, to: true } },
};
const TABLE: Selection<ServerTable> = {
  id: true,
  name: true,
  sortOrder: true,
  floorId: true,
  kind: true,
  activeOrderId: true,
  x: true,
  y: true,
  width: true,
  height: true,
  rotation: true,
  shape: true,
  ...SCHEDULE,
};
const ON_FLOOR = 'locationId: $locationId, view: FLOOR';

/** The two root fields that hold a location's tables, asked for alone and with the catalogue. */
export const FLOOR_TABLES: Selection<FloorTablesAnswer> = {
  floorsWithTables: { $: ON_FLOOR, id: true, name: true, sortOrder: true, ...SCHEDULE, tables: TABLE },
  unassignedTables: { $: ON_FLOOR, ...TABLE },
};

export const PosFloorTablesDocument = operation<FloorTablesAnswer, { locationId: string }>(
  'query PosFloorTables($locationId: ID!)',
  FLOOR_TABLES,
);

export interface ServerSplitParent extends TablePlace {
  id: string;
  name: string;
}

export interface SplitTable {
  id: string;
  splitParent: ServerSplitParent | null;
}

export interface TableSplitParentsAnswer {
  floorsWithTables: { id: string; tables: SplitTable[] }[];
  unassignedTables: SplitTable[];
}

const SPLIT_TABLE: Selection<SplitTable> = {
  id: true,
  splitParent: { id: true, name: true, x: true, y: true, width: true, height: true },
};

export const PosTableSplitParentsDocument = operation<TableSplitParentsAnswer, { locationId: string }>(
  'query PosTableSplitParents($locationId: ID!)',
  {
    floorsWithTables: { $: ON_FLOOR, id: true, tables: SPLIT_TABLE },
    unassignedTables: { $: ON_FLOOR, ...SPLIT_TABLE },
  },
);

export interface ServerTableChange extends Omit<ServerTable, 'activeOrderId' | 'schedule'> {
  status: TableStatus;
  archivedAt: string | null;
  /** The joined table that this one is now part of. */
  coveredById: string | null;
  splitParent: { id: string } | null;
}

export const TableUpdatedDocument = operation<{ tableUpdated: ServerTableChange }, { locationId: string }>(
  'subscription TableUpdated($locationId: ID!)',
  {
    tableUpdated: {
      $: 'locationId: $locationId',
      id: true,
      name: true,
      status: true,
      floorId: true,
      sortOrder: true,
      kind: true,
      x: true,
      y: true,
      width: true,
      height: true,
      rotation: true,
      shape: true,
      archivedAt: true,
      coveredById: true,
      splitParent: { id: true },
    },
  },
);

export const PosJoinTablesDocument = operation<
  { joinTables: { id: string } },
  { input: { locationId: string; childIds: string[]; name: string } }
>('mutation PosJoinTables($input: JoinTablesInput!)', { joinTables: { $: 'input: $input', id: true } });

export const PosSplitTableDocument = operation<
  { splitTable: { parent: { id: string } } },
  { input: { locationId: string; parentId: string; names: string[] } }
>('mutation PosSplitTable($input: SplitTableInput!)', { splitTable: { $: 'input: $input', parent: { id: true } } });

export const PosDissolveCompositionDocument = operation<
  { dissolveComposition: { uncoveredIds: string[] } },
  { input: { locationId: string; tableId: string } }
>('mutation PosDissolveComposition($input: DissolveCompositionInput!)', {
  dissolveComposition: { $: 'input: $input', uncoveredIds: true },
});

export const PosSetTableStatusDocument = operation<
  { setTableStatus: { id: string; status: TableStatus } },
  { input: { id: string; locationId: string; status: TableStatus } }
>('mutation PosSetTableStatus($input: SetTableStatusInput!)', {
  setTableStatus: { $: 'input: $input', id: true, status: true },
});
