import { OrderStatus, type SalesChannel } from '../../api/schema-enums';
import { log } from '../../platform/log';
import type { LocalDb, SqlValue } from '../local-db';
import { cachedRead } from '../read-cache';
import { rowCodec, safeInteger, safeIntegerOrNull, text, textOrNull } from '../row-codec';

interface OrderFacts {
  /** Made on the till; the cloud may give the order another one. */
  id: string;
  locationId: string;
  /** Null at the counter, for takeaway and for delivery. */
  tableId: string | null;
  channel: SalesChannel;
  /** Covers. */
  people: number;
  status: OrderStatus;
  /** The number that the cloud shows the order under. */
  displayNumber: string | null;
  note: string | null;
  /** What the cloud last said was paid. */
  paidCents: number | null;
  /** Null until the cloud has confirmed the order. */
  serverUpdatedAt: string | null;
  localUpdatedAt: string;
  createdAt: string;
}

interface PickupAndDelivery {
  customerId: string | null;
  customerName: string | null;
  customerPhone: string | null;
  addressId: string | null;
  /** When the guest wants it. */
  scheduledAt: string | null;
  /** When the cloud expects it to be ready. */
  expectedAt: string | null;
  deliveryStreet: string | null;
  deliveryHouseNumber: string | null;
  deliveryPostalCode: string | null;
  deliveryCity: string | null;
  deliveryProvince: string | null;
  deliveryNotes: string | null;
  deliveryZoneId: string | null;
  /** "online" for an order that the guest placed. */
  origin: string | null;
  /** When a scheduled order is due in the kitchen. */
  kitchenReleaseAt: string | null;
}

export interface WorkOrder extends OrderFacts, PickupAndDelivery {}

/** An order to write: what it doesn't say about pickup and delivery is emptied. */
export type WrittenOrder = OrderFacts & Partial<PickupAndDelivery>;

export const OPEN_ORDER_STATUS = OrderStatus.Open;

const ORDERS = rowCodec<WorkOrder>('work_order', {
  id: text,
  locationId: text,
  tableId: textOrNull,
  channel: text,
  people: safeInteger,
  status: text,
  displayNumber: textOrNull,
  note: textOrNull,
  paidCents: safeIntegerOrNull,
  serverUpdatedAt: textOrNull,
  localUpdatedAt: text,
  createdAt: text,
  customerId: textOrNull,
  customerName: textOrNull,
  customerPhone: textOrNull,
  addressId: textOrNull,
  scheduledAt: textOrNull,
  expectedAt: textOrNull,
  deliveryStreet: textOrNull,
  deliveryHouseNumber: textOrNull,
  deliveryPostalCode: textOrNull,
  deliveryCity: textOrNull,
  deliveryProvince: textOrNull,
  deliveryNotes: textOrNull,
  deliveryZoneId: textOrNull,
  origin: textOrNull,
  kitchenReleaseAt: textOrNull,
});

const selectRows = (db: LocalDb, condition: string, params: readonly SqlValue[]) =>
  db.all(`${ORDERS.select} ${condition}`, params);

/** One order that can't be read takes no list with it. */
const selectOrders = (db: LocalDb, condition: string, params: readonly SqlValue[]): WorkOrder[] =>
  selectRows(db, condition, params).flatMap((row) => {
    try {
      return [ORDERS.decode(row)];
    } catch (error) {
      log.error('ordini: riga illeggibile, lasciata fuori', row.id, error);
      return [];
    }
  });

export const readOrder = (db: LocalDb, orderId: string): WorkOrder | null =>
  cachedRead(db, `order:${orderId}`, () => {
    const row = selectRows(db, 'WHERE id = ?', [orderId])[0];
    return row ? ORDERS.decode(row) : null;
  });

/** Oldest first. */
export const readOpenOrders = (db: LocalDb, locationId: string): WorkOrder[] =>
  selectOrders(db, 'WHERE status = ? AND location_id = ? ORDER BY created_at, id', [OPEN_ORDER_STATUS, locationId]);

/** Newest first. */
export const readOrdersByStatus = (db: LocalDb, locationId: string, status: OrderStatus): WorkOrder[] =>
  selectOrders(db, 'WHERE status = ? AND location_id = ? ORDER BY created_at DESC, id', [status, locationId]);

export const upsertOrder = (db: LocalDb, order: WrittenOrder) => ORDERS.upsert(db, order);

/** Where an order stands now, given an id it has or had: the cloud renames orders and merges them. */
export const resolveOrderId = (db: LocalDb, orderId: string): string | null =>
  cachedRead(db, `orderId:${orderId}`, () => {
    for (const column of ['id', 'previous_id']) {
      const order = db.all<{ id: string }>(`SELECT id FROM work_order WHERE ${column} = ?`, [orderId])[0];
      if (order) return order.id;
    }
    return null;
  });

/** When the cloud was asked for the `paidCents` of the order: payments that reached it later are not in them. */
export function readPaidCentsAskedAt(db: LocalDb, orderId: string): string | null {
  const sql = 'SELECT paid_cents_asked_at AS askedAt FROM work_order WHERE id = ?';
  return db.all<{ askedAt: string | null }>(sql, [orderId])[0]?.askedAt ?? null;
}

export function markPaidCentsAskedAt(db: LocalDb, orderId: string, askedAt: string): void {
  db.run('UPDATE work_order SET paid_cents_asked_at = ? WHERE id = ?', [askedAt, orderId]);
}
