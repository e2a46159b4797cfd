import type { ServerScheduleRule } from '../../api/operations/orders/floor';
import { houseZone } from '../../domain/time/house-zone';
import { isActiveAt, type Schedule } from '../../domain/time/schedules';
import { visibleTables } from '../../domain/floor/visible-tables';
import { catalogSyncedAt, readCatalogAs } from '../../store/catalogue/catalogue-store';
import { TILL_CHANNEL } from '../../store/catalogue/kinds';
import { readCover } from '../../store/catalogue/readers/menus';
import { readFloors, readTables } from '../../store/catalogue/readers/places';
import type { CatalogCover, CatalogFloor, CatalogTable } from '../../store/catalogue/records';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders, type WorkOrder } from '../../store/orders/work-order';
import { hasPermission } from '../../store/permissions/active-permissions';
import { houseNow } from '../../store/server-clock';
import { canOpenCounter } from '../counter-orders';
import { openOrderFigures, type Figures } from './order-figures';

export type OpenOrder = WorkOrder & Figures;

type WithSchedule<Place> = Omit<Place, 'schedule'> & { schedule: Schedule };
export type LaidTable = WithSchedule<CatalogTable>;

/** The whole floor as it was at one moment. Orders are in the order of their opening. */
export interface FloorData {
  readAt: Date;
  /** The floors and tables laid now, and those where somebody still sits. */
  floors: readonly WithSchedule<CatalogFloor>[];
  tables: readonly LaidTable[];
  /** Null where tables are there to be drawn. */
  withoutTables: 'notHereYet' | 'noneDrawn' | null;
  ordersByTable: ReadonlyMap<string, readonly OpenOrder[]>;
  /** The name of every table, laid or not. */
  tableNames: ReadonlyMap<string, string>;
  counterOrders: readonly OpenOrder[];
  /** Open orders without a table that are not for the counter. */
  otherChannelCount: number;
  cover: CatalogCover | null;
  canWrite: boolean;
  canOpenCounter: boolean;
  canReadReservations: boolean;
  canWriteReservations: boolean;
}

export function readFloorData(db: LocalDb, locationId: string): FloorData {
  const now = houseNow();
  const figures = openOrderFigures(db, locationId);
  const orders = readOpenOrders(db, locationId).map((order) => ({ ...order, ...figures.get(order.id)! }));
  const ordersByTable = new Map<string, OpenOrder[]>();
  const withoutTable: OpenOrder[] = [];
  for (const order of orders) {
    if (order.tableId === null) withoutTable.push(order);
    else ordersByTable.set(order.tableId, [...(ordersByTable.get(order.tableId) ?? []), order]);
  }
  const counterOrders = withoutTable.filter(({ channel }) => channel === TILL_CHANNEL);

  const { floors, tables, tableNames } = readRooms(db, locationId);
  const taken = new Set(ordersByTable.keys());
  const laid = visibleTables(tables, floors, now, houseZone(), taken);
  const floorsInUse = new Set(laid.map(({ floorId }) => floorId));
  return {
    readAt: now,
    floors: floors.filter(({ id, schedule }) => floorsInUse.has(id) || isActiveAt(schedule, now, houseZone())),
    tables: laid,
    withoutTables: tables.length > 0 ? null : hasCatalogue(db, locationId) ? 'noneDrawn' : 'notHereYet',
    ordersByTable,
    tableNames,
    counterOrders,
    otherChannelCount: withoutTable.length - counterOrders.length,
    cover: readCover(db, locationId),
    canWrite: hasPermission(db, locationId, 'order.write'),
    canOpenCounter: canOpenCounter(db, locationId),
    canReadReservations: hasPermission(db, locationId, 'reservation.read'),
    canWriteReservations: hasPermission(db, locationId, 'reservation.write'),
  };
}

/** The tables come together with the menus. */
const hasCatalogue = (db: LocalDb, locationId: string): boolean => catalogSyncedAt(db, 'menu', locationId) !== null;

const readRooms = (db: LocalDb, locationId: string) => ({
  floors: readCatalogAs(db, 'floor', locationId, 'floor plan', () => readFloors(db, locationId).map(withSchedule)),
  ...readCatalogAs(db, 'table', locationId, 'floor plan', () => {
    const tables = readTables(db, locationId).map(withSchedule);
    return { tables, tableNames: new Map(tables.map(({ id, name }) => [id, name])) };
  }),
});

const withSchedule = <Place extends { schedule: ServerScheduleRule[] | null }>(place: Place): WithSchedule<Place> => ({
  ...place,
  schedule: scheduleOfCatalog(place.schedule),
});

/** In the cloud's answers an empty list or text sets no condition. */
export function scheduleOfCatalog(rules: ServerScheduleRule[] | null | undefined): Schedule {
  if (!rules?.length) return null;
  return rules.map(({ daysOfWeek, ...when }) => ({ ...when, daysOfWeek: daysOfWeek?.length ? daysOfWeek : null }));
}
