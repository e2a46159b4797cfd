import type { FloorRecord, TableRecord } from '../floor/records';

interface Room {
  name: string;
  tables: number;
  /** The names of its tables begin with this. */
  prefix: string;
  round?: true;
  /** The garden opens in the evening from May to September. */
  summerEvenings?: true;
}

const ROOMS: readonly Room[] = [
  { name: 'Sala', prefix: '', tables: 12 },
  { name: 'Veranda', prefix: 'V', tables: 11, round: true },
  { name: 'Giardino', prefix: 'G', tables: 6, summerEvenings: true },
];

const TABLES_A_ROW = 4;
const SUMMER_EVENINGS = [
  {
    daysOfWeek: null,
    timeRange: { start: '18:00', end: '02:00' },
    dateRange: { from: '2026-05-01', to: '2026-09-30' },
  },
];

/** The rooms of a location, each with its tables in rows, and one table that was never given a place. */
export function roomsOf(locationId: string) {
  const floors: FloorRecord[] = ROOMS.map(({ name, prefix, summerEvenings }, sortOrder) => ({
    id: `${locationId}-sala-${prefix}`,
    locationId,
    name,
    sortOrder,
    schedule: summerEvenings ? SUMMER_EVENINGS : null,
  }));

  const tableOf = (name: string, sortOrder: number, given: Partial<TableRecord>): TableRecord => ({
    id: `${locationId}-tavolo-${name.toLowerCase()}`,
    locationId,
    floorId: null,
    name,
    status: 'active',
    sortOrder,
    kind: 'physical',
    x: null,
    y: null,
    width: null,
    height: null,
    rotation: 0,
    shape: null,
    schedule: null,
    archivedAt: null,
    coveredById: null,
    splitParentId: null,
    ...given,
  });

  const tables = ROOMS.flatMap(({ prefix, tables: count, round }, room) =>
    Array.from({ length: count }, (_, index) =>
      tableOf(`${prefix}${index + 1}`, index, {
        floorId: floors[room]!.id,
        x: 40 + (index % TABLES_A_ROW) * 160,
        y: 40 + Math.floor(index / TABLES_A_ROW) * 140,
        width: round ? 90 : 110,
        height: 90,
        shape: round ? 'round' : 'rectangle',
      }),
    ),
  );
  return { floors, tables: [...rearranged(tables), tableOf('Bancone', tables.length, {})] };
}

/** As the room was left last night: two tables of the veranda stand together, and another one is shared by two parties. */
function rearranged(tables: readonly TableRecord[]): TableRecord[] {
  const named = (name: string) => tables.find((table) => table.name === name);
  const [left, right, shared] = [named('V9'), named('V10'), named('V11')];
  if (!left || !right || !shared) return [...tables];
  const joined: TableRecord = {
    ...left,
    id: `${left.id}-unito`,
    name: 'V9+V10',
    kind: 'composite',
    width: right.x! + right.width! - left.x!,
    shape: 'rectangle',
  };
  const width = shared.width! / 2;
  const parts = ['A', 'B'].map((letter, index): TableRecord => ({
    ...shared,
    id: `${shared.id}-${letter.toLowerCase()}`,
    name: shared.name + letter,
    kind: 'split_leaf',
    x: shared.x! + index * width,
    width,
    splitParentId: shared.id,
  }));
  const others = tables.map((table): TableRecord => {
    if (table === left || table === right) return { ...table, coveredById: joined.id };
    return table === shared ? { ...table, status: 'inactive' } : table;
  });
  return [...others, joined, ...parts];
}
