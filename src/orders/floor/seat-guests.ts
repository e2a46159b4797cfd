import { log } from '../../platform/log';
import { readTables } from '../../store/catalogue/readers/places';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders } from '../../store/orders/work-order';
import { createOrderFor } from '../create-order-for';

export const TABLE_GONE_TEXT = 'Il tavolo non è più disponibile: la sala è cambiata. Aggiorna e riprova.';

export const NOT_OPENED_TEXT = "Non sono riuscito ad aprire l'ordine: riprova.";

export type Seating = { orderId: string; isNew: boolean } | { orderId: null; failure: string };

interface NewGuests {
  locationId: string;
  tableId: string;
  people: number;
}

export const isInRoom = (db: LocalDb, locationId: string, tableId: string): boolean =>
  readTables(db, locationId).some(({ id }) => id === tableId);

/** The oldest open order of the table. */
export const openOrderAt = (db: LocalDb, locationId: string, tableId: string): string | undefined =>
  readOpenOrders(db, locationId).find((order) => order.tableId === tableId)?.id;

/**
 * Opens the order of guests who sit down. A second tap, or another device, may have been quicker: one table never gets
 * two orders this way. The cloud takes no order for a table that was joined, split or carried off meanwhile.
 */
export function seatGuests(db: LocalDb, guests: NewGuests, alsoWrite?: (orderId: string) => void): Seating {
  const { locationId, tableId } = guests;
  try {
    const seated = openOrderAt(db, locationId, tableId);
    if (seated !== undefined) return { orderId: seated, isNew: false };
    if (!isInRoom(db, locationId, tableId)) return { orderId: null, failure: TABLE_GONE_TEXT };
    return db.transaction(() => {
      const orderId = createOrderFor(db, guests);
      alsoWrite?.(orderId);
      return { orderId, isNew: true };
    });
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('sala: apertura ordine non riuscita', error);
    return { orderId: null, failure: NOT_OPENED_TEXT };
  }
}
