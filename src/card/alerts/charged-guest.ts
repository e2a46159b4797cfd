import { joined } from '../../domain/joined';
import { displayNumberLabel } from '../../domain/orders/display-number';
import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';

interface Guest {
  /** Their table, or their name. */
  place: string | null;
  /** An order that the cloud hasn't heard of has none yet. */
  number: string | null;
}

function readGuest(db: LocalDb, askedId: string | null): Guest | null {
  const orderId = askedId && (resolveOrderId(db, askedId) ?? askedId);
  const order = orderId ? readOrder(db, orderId) : null;
  if (!order) return null;
  const { displayNumber, tableId, customerName, locationId } = order;
  const table = readTables(db, locationId).find(({ id }) => id === tableId)?.name;
  const place = table && /^\d+$/.test(table) ? `Tavolo ${table}` : table;
  return { place: place ?? customerName, number: displayNumber && `Ordine ${displayNumberLabel(displayNumber)}` };
}

const AT_COUNTER = 'Ordine al banco';

/** Whose order it is, in as few words as the people who serve them need; null for one that this device doesn't know. */
export function guestOf(db: LocalDb, orderId: string | null): string | null {
  const guest = readGuest(db, orderId);
  return guest && (guest.place || guest.number || AT_COUNTER);
}

/** Whose card it is. */
export function chargedGuest(db: LocalDb, orderId: string | null): string {
  const guest = readGuest(db, orderId);
  return guest ? joined(' · ', guest.place, guest.number) || AT_COUNTER : 'Ordine non più su questa cassa';
}
