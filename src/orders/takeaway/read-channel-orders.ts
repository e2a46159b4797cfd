import type { SalesChannel } from '../../api/schema-enums';
import { isCookable, isLive } from '../../domain/order-lines/order-item';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { orderTotalsOf } from '../../store/orders/order-totals';
import { readOpenOrders, type WorkOrder } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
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

/** The open orders of a channel as this till holds them. One that can't be read takes no other with it. */
export function readChannelOrders(db: LocalDb, locationId: string, channel: AwayChannel): ChannelOrderRow[] {
  const orders = readOpenOrders(db, locationId).filter((order) => order.channel === channel);
  const rows = orders.flatMap((order): ChannelOrderRow[] => {
    try {
      const lines = readItems(db, order.id);
      const { totalCents } = orderTotalsOf(lines);
      const kitchen = { dishCount: dishCountOf(lines), kitchenNotSent: kitchenNotSentOf(lines) };
      return [{ ...order, ...kitchen, totalCents, sortAt: sortAtOf(order) }];
    } catch (error) {
      log.error('asporto/domicilio: ordine illeggibile, lasciato fuori', order.id, error);
      return [];
    }
  });
  return sortChannelOrders(rows);
}
