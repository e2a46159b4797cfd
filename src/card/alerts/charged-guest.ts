import { joined } from '../../domain/joined';
import { displayNumberLabel } from '../../domain/orders/display-number';
import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';

/** Whose card it is, as the people who serve them say: an order that the cloud hasn't heard of has no number yet. */
export function chargedGuest(db: LocalDb, askedId: string | null): string {
  const orderId = askedId && (resolveOrderId(db, askedId) ?? askedId);
  const order = orderId ? readOrder(db, orderId) : null;
  if (!order) return 'Ordine non più su questa cassa';
  const { displayNumber, tableId, customerName, locationId } = order;
  const table = readTables(db, locationId).find(({ id }) => id === tableId)?.name;
  const place = table && /^\d+$/.test(table) ? `Tavolo ${table}` : table;
  const number = displayNumber && `Ordine ${displayNumberLabel(displayNumber)}`;
  return joined(' · ', place ?? customerName, number) || 'Ordine al banco';
}
