import { type AnswerOf, listOf, number, numberOrNull, orNull, text, textOrNull, value } from '../../fields-of';
import type { TableKind, TableShape, TableStatus } from '../../schema-enums';
import { operation } from '../../operation';

/** In use when every part that is given holds; of several rules one is enough. */
const SCHEDULE_RULE = {
  /** Sunday is 0. */
  daysOfWeek: value<number[] | null>(),
  timeRange: orNull({ start: text, end: text }),
  dateRange: orNull({ from: textOrNull, to: textOrNull }),
};
export interface ServerScheduleRule extends AnswerOf<typeof SCHEDULE_RULE> {}

const SCHEDULE = { schedule: orNull(listOf(SCHEDULE_RULE)) };
const PLACE = { x: numberOrNull, y: numberOrNull, width: numberOrNull, height: numberOrNull };

const TABLE = {
  id: text,
  name: text,
  sortOrder: number,
  /** Null for a table on no floor. */
  floorId: textOrNull,
  kind: value<TableKind>(),
  activeOrderId: textOrNull,
  ...PLACE,
  rotation: numberOrNull,
  shape: value<TableShape | null>(),
  ...SCHEDULE,
};
export interface ServerTable extends AnswerOf<typeof TABLE> {}

const FLOOR = { id: text, name: text, sortOrder: number, ...SCHEDULE, tables: listOf(TABLE) };
export interface ServerFloor extends AnswerOf<typeof FLOOR> {}

const ON_FLOOR = 'locationId: $locationId, view: FLOOR';

/** The two root fields that hold a location's tables, asked for alone and with the catalogue. */
export const FLOOR_TABLES = {
  floorsWithTables: listOf({ $: ON_FLOOR, ...FLOOR }),
  unassignedTables: listOf({ $: ON_FLOOR, ...TABLE }),
};
export interface FloorTablesAnswer extends AnswerOf<typeof FLOOR_TABLES> {}

export const PosFloorTablesDocument = operation<{ locationId: string }>('query PosFloorTables($locationId: ID!)')(
  FLOOR_TABLES,
);

const SPLIT_PARENT = { id: text, name: text, ...PLACE };
export interface ServerSplitParent extends AnswerOf<typeof SPLIT_PARENT> {}

const SPLIT_TABLE = { id: text, splitParent: orNull(SPLIT_PARENT) };

const TABLE_SPLIT_PARENTS = {
  floorsWithTables: listOf({ $: ON_FLOOR, id: text, tables: listOf(SPLIT_TABLE) }),
  unassignedTables: listOf({ $: ON_FLOOR, ...SPLIT_TABLE }),
};
export interface TableSplitParentsAnswer extends AnswerOf<typeof TABLE_SPLIT_PARENTS> {}

export const PosTableSplitParentsDocument = operation<{ locationId: string }>(
  'query PosTableSplitParents($locationId: ID!)',
)(TABLE_SPLIT_PARENTS);

const TABLE_CHANGE = {
  id: text,
  name: text,
  status: value<TableStatus>(),
  floorId: textOrNull,
  sortOrder: number,
  kind: value<TableKind>(),
  ...PLACE,
  rotation: numberOrNull,
  shape: value<TableShape | null>(),
  archivedAt: textOrNull,
  /** The joined table that this one is now part of. */
  coveredById: textOrNull,
  splitParent: orNull({ id: text }),
};
export interface ServerTableChange extends AnswerOf<typeof TABLE_CHANGE> {}

export const TableUpdatedDocument = operation<{ locationId: string }>('subscription TableUpdated($locationId: ID!)')({
  tableUpdated: { $: 'locationId: $locationId', ...TABLE_CHANGE },
});

export const PosJoinTablesDocument = operation<{ input: { locationId: string; childIds: string[]; name: string } }>(
  'mutation PosJoinTables($input: JoinTablesInput!)',
)({ joinTables: { $: 'input: $input', id: text } });

export const PosSplitTableDocument = operation<{ input: { locationId: string; parentId: string; names: string[] } }>(
  'mutation PosSplitTable($input: SplitTableInput!)',
)({ splitTable: { $: 'input: $input', parent: { id: text } } });

export const PosDissolveCompositionDocument = operation<{ input: { locationId: string; tableId: string } }>(
  'mutation PosDissolveComposition($input: DissolveCompositionInput!)',
)({ dissolveComposition: { $: 'input: $input', uncoveredIds: listOf(text) } });

export const PosSetTableStatusDocument = operation<{ input: { id: string; locationId: string; status: TableStatus } }>(
  'mutation PosSetTableStatus($input: SetTableStatusInput!)',
)({ setTableStatus: { $: 'input: $input', id: text, status: value<TableStatus>() } });
