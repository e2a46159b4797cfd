import type { TableKind, TableShape, TableStatus } from '../schema-enums';
import { graphql } from '../graphql-executor';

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

const SCHEDULE = 'schedule { daysOfWeek timeRange { start end } dateRange { from to } }';
const TABLE_FIELDS = `
  id name sortOrder floorId kind activeOrderId x y width height rotation shape ${SCHEDULE}`;

/** The two root fields that hold a location's tables, asked for alone and with the catalogue. */
export const FLOOR_TABLES = `
  floorsWithTables(locationId: $locationId, view: FLOOR) {
    id name sortOrder ${SCHEDULE} tables { ${TABLE_FIELDS} }
  }
  unassignedTables(locationId: $locationId, view: FLOOR) { ${TABLE_FIELDS} }`;

export const PosFloorTablesDocument = graphql<FloorTablesAnswer, { locationId: string }>(`
  query PosFloorTables($locationId: ID!) { ${FLOOR_TABLES} }`);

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

const SPLIT_PARENT = 'splitParent { id name x y width height }';

export const PosTableSplitParentsDocument = graphql<TableSplitParentsAnswer, { locationId: string }>(`
  query PosTableSplitParents($locationId: ID!) {
    floorsWithTables(locationId: $locationId, view: FLOOR) { id tables { id ${SPLIT_PARENT} } }
    unassignedTables(locationId: $locationId, view: FLOOR) { id ${SPLIT_PARENT} }
  }`);

export interface ServerTableChange extends Omit<ServerTable, 'activeOrderId' | 'schedule'> {
  status: TableStatus;
  archivedAt: string | null;
  /** The joined table that this one is now part of. */
  coveredById: string | null;
  splitParent: { id: string } | null;
}

export const TableUpdatedDocument = graphql<{ tableUpdated: ServerTableChange }, { locationId: string }>(`
  subscription TableUpdated($locationId: ID!) {
    tableUpdated(locationId: $locationId) {
      id
      name
      status
      floorId
      sortOrder
      kind
      x
      y
      width
      height
      rotation
      shape
      archivedAt
      coveredById
      splitParent {
        id
      }
    }
  }
`);

export const PosJoinTablesDocument = graphql<
  { joinTables: { id: string } },
  { input: { locationId: string; childIds: string[]; name: string } }
>(`
  mutation PosJoinTables($input: JoinTablesInput!) {
    joinTables(input: $input) {
      id
    }
  }
`);

export const PosSplitTableDocument = graphql<
  { splitTable: { parent: { id: string } } },
  { input: { locationId: string; parentId: string; names: string[] } }
>(`
  mutation PosSplitTable($input: SplitTableInput!) {
    splitTable(input: $input) {
      parent {
        id
      }
    }
  }
`);

export const PosDissolveCompositionDocument = graphql<
  { dissolveComposition: { uncoveredIds: string[] } },
  { input: { locationId: string; tableId: string } }
>(`
  mutation PosDissolveComposition($input: DissolveCompositionInput!) {
    dissolveComposition(input: $input) {
      uncoveredIds
    }
  }
`);

export const PosSetTableStatusDocument = graphql<
  { setTableStatus: { id: string; status: TableStatus } },
  { input: { id: string; locationId: string; status: TableStatus } }
>(`
  mutation PosSetTableStatus($input: SetTableStatusInput!) {
    setTableStatus(input: $input) {
      id
      status
    }
  }
`);
