import { samePhone } from '../../domain/customers/phone-numbers';
import { TILL_CHANNEL } from '../catalogue/kinds';
import { findCustomerByPhone, nameOfPhone } from '../customers/search/contact-search';
import type { LocalDb } from '../local-db';
import { readOpenOrders, type WorkOrder } from '../orders/work-order';

export interface RecognizedCaller {
  /** Null for somebody whom the till doesn't know. */
  customerId: string | null;
  displayName: string | null;
}

export function recognizeCaller(db: LocalDb, locationId: string, phoneNumber: string): RecognizedCaller {
  const known = findCustomerByPhone(db, locationId, phoneNumber);
  if (known) return { customerId: known.customerId, displayName: known.displayName };
  return { customerId: null, displayName: nameOfPhone(db, locationId, phoneNumber) };
}

/** The takeaway and delivery orders that somebody may be calling about. */
export const openOrdersForCaller = (
  db: LocalDb,
  locationId: string,
  { customerId, phoneNumber }: { customerId: string | null; phoneNumber: string },
): WorkOrder[] =>
  readOpenOrders(db, locationId).filter(
    (order) =>
      order.channel !== TILL_CHANNEL &&
      ((customerId !== null && order.customerId === customerId) || samePhone(order.customerPhone, phoneNumber)),
  );
