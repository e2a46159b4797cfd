import type { SalesChannel } from '../../api/schema-enums';
import { isCookable, isLive } from '../../domain/order-lines/order-item';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { orderTotalsOf } from '../../store/orders/order-totals';
import { readOpenOrders, type WorkOrder } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { settledCentsOfAll } from '../../store/payments/collected-money';
import { readListedOrders } from '../list/listed-orders';
import { sortAtOf, sortChannelOrders } from './channel-order-text';

/** The channels whose orders leave the house. */
export type AwayChannel = Extract<SalesChannel, 'delivery' | 'takeaway'>;

export interface ChannelOrderRow extends WorkOrder {
  totalCents: number;
  dishCount: number;
  /** The kitchen has seen none of the dishes. */
  kitchenNotSent: boolean;
  sortAt: string | null;
}

type Line = Pick<WorkOrderItem, 'parentId' | 'quantity' | 'status' | 'type'>;

const liveDishes = (lines: readonly Line[]) =>
  lines.filter((line) => line.parentId === null && isLive(line) && isCookable(line.type));

export const dishCountOf = (lines: readonly Line[]): number =>
  liveDishes(lines).reduce((count, { quantity }) => count + quantity, 0);

export function kitchenNotSentOf(lines: readonly Line[]): boolean {
  const dishes = liveDishes(lines);
  return dishes.length > 0 && dishes.every(({ status }) => status === 'new');
}

/** The open orders of a channel as this till holds them. */
export function readChannelOrders(db: LocalDb, locationId: string, channel: AwayChannel): ChannelOrderRow[] {
  const orders = readOpenOrders(db, locationId).filter((order) => order.channel === channel);
  const settledCents = settledCentsOfAll(db, orders);
  return sortChannelOrders(
    orders.map((order) => ({
      ...order,
      ...contentsOf(db, order),
      sortAt: sortAtOf(order),
      paidCents: settledCents.get(order.id)!,
    })),
  );
}

type Contents = Pick<ChannelOrderRow, 'dishCount' | 'kitchenNotSent' | 'totalCents'>;

/** Somebody waits at home for an order whose lines can't be read, too: it stays on the list with what the file adds up. */
function contentsOf(db: LocalDb, { id, locationId, status }: WorkOrder): Contents {
  try {
    const lines = readItems(db, id);
    const { totalCents } = orderTotalsOf(lines);
    return { totalCents, dishCount: dishCountOf(lines), kitchenNotSent: kitchenNotSentOf(lines) };
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('asporto/domicilio: righe illeggibili', id, error);
    const listed = readListedOrders(db, locationId, status).find((order) => order.id === id);
    return { totalCents: listed?.totalCents ?? 0, dishCount: 0, kitchenNotSent: (listed?.unsentLines ?? 0) > 0 };
  }
}
