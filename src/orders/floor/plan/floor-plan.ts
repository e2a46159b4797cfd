import type { FloorShape, FloorTableView } from '../../../domain/floor/floor-table';
import { layoutSplitGroups } from '../../../domain/floor/split-groups';
import { formatEuro } from '../../../ui/kit/text/euro';
import type { FloorData, LaidTable, OpenOrder } from '../floor-data';
import { tableTone, type TableTone } from './table-tone';

/** One thing drawn on the plan. What isn't known isn't written on it. */
export interface PlanShape extends FloorShape {
  /** Of the table; for a split one, of the table that was split. */
  id: string;
  label: string;
  hint?: string;
  /** In degrees, clockwise. */
  rotation?: number | null;
  round: boolean;
  tone: TableTone;
  covers?: string;
  due?: string;
  /** When the next guests are expected, as "20:30". */
  booking?: string;
  /** Into how many parts the table is split. */
  parts?: number;
}

export interface FloorTab {
  id: string;
  label: string;
}

/** The tab of the tables that stand on no floor. */
export const NO_FLOOR_ID = '';

export const tabOfFloor = (floorId: string | null) => floorId ?? NO_FLOOR_ID;

export function floorTabs(
  floors: readonly { id: string; name: string }[],
  tables: readonly { floorId: string | null }[],
): FloorTab[] {
  const tabs = floors.map(({ id, name }) => ({ id, label: name }));
  return tables.some(({ floorId }) => floorId === null) ? [...tabs, { id: NO_FLOOR_ID, label: 'Senza piano' }] : tabs;
}

/** The tab that was asked for while it is there, else the first. */
export const activeTab = (tabs: readonly FloorTab[], asked: string | null): string | null =>
  (tabs.find(({ id }) => id === asked) ?? tabs[0])?.id ?? null;

export const tablesOnTab = <Table extends { floorId: string | null }>(tables: readonly Table[], tabId: string | null) =>
  tables.filter(({ floorId }) => tabOfFloor(floorId) === tabId);

const HINTS: Partial<Record<FloorTableView['kind'], string>> = { composite: 'unito', split_leaf: 'parte' };

export const tableShape = (
  { id, name, kind, x, y, width, height, rotation, shape }: Omit<LaidTable, 'schedule'>,
  tone: TableTone,
): PlanShape => ({ id, label: name, hint: HINTS[kind], x, y, width, height, rotation, round: shape === 'round', tone });

type TablesAndOrders = Pick<FloorData, 'tables' | 'ordersByTable'>;

export const tableViews = ({ tables, ordersByTable }: TablesAndOrders) =>
  tables.map((table) => ({ ...table, hasOpenOrder: ordersByTable.has(table.id) }));

/** The shapes of one tab: its tables, then the split ones, each as a whole. Bookings are the times by their tables. */
export function planShapes(
  floor: TablesAndOrders,
  tabId: string | null,
  bookings: ReadonlyMap<string, string> = new Map(),
): PlanShape[] {
  const { ordersByTable } = floor;
  const { tables: singles, groups } = layoutSplitGroups(tablesOnTab(tableViews(floor), tabId));
  return [
    ...singles.map((table) => {
      const orders = ordersByTable.get(table.id) ?? [];
      return { ...tableShape(table, tableTone(orders)), ...readout(orders), booking: bookings.get(table.id) };
    }),
    ...groups.map(({ parentId, parentName, parts, ...place }): PlanShape => {
      const orders = parts.flatMap(({ id }) => ordersByTable.get(id) ?? []);
      const tone = orders.length > 0 ? 'active' : 'free';
      return { ...place, id: parentId, label: parentName, round: false, tone, parts: parts.length, ...readout(orders) };
    }),
  ];
}

/** How many sit there and what they still owe. Until the cloud has said what was paid, nobody can tell what is owed. */
function readout(orders: readonly OpenOrder[]): Pick<PlanShape, 'covers' | 'due'> {
  const people = orders.reduce((sum, order) => sum + order.people, 0);
  const isKnown = orders.length > 0 && orders.every(({ paidCents }) => paidCents !== null);
  return {
    covers: people > 0 ? String(people) : undefined,
    due: isKnown ? formatEuro(orders.reduce((sum, order) => sum + order.remainingCents, 0)) : undefined,
  };
}
