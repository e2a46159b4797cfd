import { samePhone } from '../../domain/customers/phone-numbers';
import { readContactsOfCustomer } from '../../store/customers/contacts';
import { readCustomer } from '../../store/customers/customers';
import type { LocalDb } from '../../store/local-db';
import type { WorkOrder } from '../../store/orders/work-order';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';

export const numbersOf = (db: LocalDb, locationId: string, customerId: string): string[] =>
  readContactsOfCustomer(db, locationId, customerId).flatMap(({ phone }) => phone || []);

/** The number that somebody gave with the order; null when it has none, or its customer's own, which goes with them. */
export function givenPhoneOf(
  db: LocalDb,
  { locationId, customerId: askedId, customerPhone }: Pick<WorkOrder, 'customerId' | 'customerPhone' | 'locationId'>,
): string | null {
  if (askedId === null) return customerPhone;
  const customerId = currentCustomerId(askedId);
  const isUnheardOf = readCustomer(db, locationId, customerId) === null;
  return isUnheardOf || numbersOf(db, locationId, customerId).length > 0 ? null : customerPhone;
}

/** Where a customer is called about the order: at the number it has, if that is theirs, and without one at the given. */
export const recipientPhone = (numbers: readonly string[], onOrder: string | null, given: string | null) =>
  numbers.find((number) => samePhone(number, onOrder)) ?? numbers[0] ?? given;
