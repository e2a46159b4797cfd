import { TILL_MENU_PERMISSIONS } from '../accounts/access/side-menu-voices';
import { TILL_CHANNEL } from '../store/catalogue/kinds';
import type { LocalDb } from '../store/local-db';
import { readOpenOrders } from '../store/orders/work-order';
import { tillCan } from '../store/permissions/till-gate';
import type { RegisterParams } from '../ui/routes/route-params';

export const canOpenCounter = (db: LocalDb, locationId: string) =>
  tillCan(db, locationId, TILL_MENU_PERMISSIONS.counter);

const counterOrders = (db: LocalDb, locationId: string) =>
  readOpenOrders(db, locationId).filter(({ tableId, channel }) => tableId === null && channel === TILL_CHANNEL);

/** The newest order at the counter, of those made at the same instant the first. */
export function openCounterOrder(db: LocalDb, locationId: string): string | null {
  const orders = counterOrders(db, locationId);
  const newest = orders.at(-1)?.createdAt;
  return orders.find(({ createdAt }) => createdAt === newest)?.id ?? null;
}

/** Without an order it waits for the counter's next one, or for that of somebody who calls. */
export const isCounterRegister = (db: LocalDb, locationId: string, { orderId, caller }: RegisterParams) =>
  orderId === null ? caller === undefined : counterOrders(db, locationId).some(({ id }) => id === orderId);
