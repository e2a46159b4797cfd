import type { LocalDb } from '../../../store/local-db';
import { OPEN_ORDER_STATUS, readOpenOrders } from '../../../store/orders/work-order';
import { houseNow } from '../../../store/server-clock';
import { tillInstant } from '../../../store/till-time';
import { tellInHerPlace } from '../../../sync/send/handheld/in-her-place';
import { ordersSettledSince } from '../../../sync/outbox/queue/outbox-queries';
import { openOrdersAbsent } from '../../../sync/snapshots/close-orders-absent';
import type { OrderSnapshot } from '../../../sync/snapshots/order-snapshot';
import { untoldIn } from '../../../sync/snapshots/taken-by-mother';
import type { MessageOf } from '../wire/lan-message';
import { openByCloudAlone, takeMotherOrders } from './mother-orders';

/** A till forgets in the end what it did, and would open a table anew. */
const REMEMBERS_FOR_MS = 24 * 3_600_000;

/** The mother till's last word on each of her orders, for as long as the connection to her lasts. */
export function createToldOrders(db: LocalDb, locationId: string) {
  /** Null for an order whose gesture she has taken since: she will tell of it again. */
  let told = new Map<string, OrderSnapshot | null>();
  /** Null until she has listed them all. */
  let lookedAt: string | null = null;
  /** How each order stood here once her word was taken. */
  let stood = new Map<string, string>();
  const askedAfter = new Set<string>();

  /** The cloud may say again what it said before she told more. Then its time is the same, and only the order differs. */
  const standing = (orderId: string): string =>
    JSON.stringify([
      db.all('SELECT * FROM work_order WHERE id = ?', [orderId]),
      db.all('SELECT * FROM work_order_item WHERE order_id = ? ORDER BY id', [orderId]),
    ]);

  /** The cloud may know less of them than she does, and has had the last word here. */
  const overruledByCloud = (): string[] =>
    readOpenOrders(db, locationId)
      .map(({ id }) => id)
      .filter((id) => stood.has(id) && stood.get(id) !== standing(id));

  function takeIn(orders: Pick<MessageOf<'orders'>, 'snapshots' | 'complete'>): string[] {
    const taken = takeMotherOrders(db, locationId, orders);
    if (orders.complete) stood = new Map();
    for (const { id } of orders.snapshots) stood.set(id, standing(id));
    return taken;
  }

  return {
    has: (orderId: string) => told.has(orderId),

    awaitNews: (orderId: string) => void told.set(orderId, null),

    /**
     * An order that she took from here and doesn't list has ended, or she is another device, which never heard of it. Such a
     * one has orders from the cloud at best, without what the one before had yet to tell. Told again, she knows it or does it.
     * Answers whether there is something to tell.
     */
    tellWhatIsMissing({ snapshots }: MessageOf<'orders'>): boolean {
      const listed = new Set(snapshots.map(({ id }) => id));
      const since = new Date(houseNow().getTime() - REMEMBERS_FOR_MS).toISOString();
      const absent = openOrdersAbsent(db, locationId, listed, since, { source: 'mother' });
      const lacking = [
        ...absent.filter(({ createdAt }) => createdAt > since).map(({ id }) => ({ id, untold: undefined })),
        // However long the guests' order has been open, she has it: nothing is opened anew.
        ...snapshots.map((order) => ({ id: order.id, untold: untoldIn(db, order) })),
      ].filter(({ id, untold }) => untold?.size !== 0 && !askedAfter.has(id));
      for (const { id } of lacking) askedAfter.add(id);
      return lacking.filter(({ id, untold }) => tellInHerPlace(db, id, { untold }) > 0).length > 0;
    },

    /** Answers the orders that are as she says now. */
    take(orders: MessageOf<'orders'>): string[] {
      const listed = orders.snapshots.map((order) => [order.id, order] as const);
      told = new Map(orders.complete ? listed : [...told, ...listed]);
      if (orders.complete) lookedAt = tillInstant(db);
      return takeIn(orders);
    },

    /**
     * She tells of each change once. What she said of an order while there were gestures on it to send has had to wait, and
     * one that was given up since still shows.
     */
    takeAgain(): string[] {
      if (lookedAt === null) return [];
      const startedAt = tillInstant(db);
      const settled = ordersSettledSince(db, lookedAt).map(({ orderId }) => orderId);
      const ids = new Set([...settled, ...overruledByCloud()]);
      const snapshots = [...ids].flatMap((id) => told.get(id) ?? []);
      const taken = takeIn({ snapshots, complete: false });
      lookedAt = startedAt;
      return taken;
    },

    /** Open here by the cloud's word, while she has nothing at the table. */
    openByCloudAlone(): string[] {
      if (lookedAt === null) return [];
      const isOpen = (order: OrderSnapshot | null) => order === null || order.status === OPEN_ORDER_STATUS;
      const openThere = new Set([...told].flatMap(([id, order]) => (isOpen(order) ? id : [])));
      return openByCloudAlone(db, locationId, openThere);
    },
  };
}
