import type { SalesChannel } from '../api/schema-enums';
import { TILL_CHANNEL } from '../store/catalogue/kinds';
import { readCover } from '../store/catalogue/readers/menus';
import type { LocalDb } from '../store/local-db';
import { readSelectedTerminalId } from '../store/settings/session-choice';
import { doCreateOrder } from '../sync/gestures/order/order-life';
import { coverProductOf } from './covers/cover-product';

export interface NewOrderRequest {
  locationId: string;
  /** Null at the counter, for takeaway and for delivery. */
  tableId: string | null;
  /** Absent, the order is eaten here. */
  channel?: SalesChannel | null;
  people: number;
  note?: string;
}

/** Guests at the counter pay no cover. */
export const COUNTER_COVERS = 0;

/** Opens an order as this till opens one, with the cover charge of the location. */
export function createOrderFor(db: LocalDb, { channel, ...request }: NewOrderRequest): string {
  const cover = readCover(db, request.locationId);
  return doCreateOrder(db, {
    ...request,
    channel: channel ?? TILL_CHANNEL,
    terminalId: readSelectedTerminalId(db) ?? undefined,
    cover: cover ? coverProductOf(cover) : undefined,
  });
}
