import type { LocalDb } from '../local-db';
import { hasUnknownPayments } from './collected-money';
import { paidItemQuantitiesOf } from './payment-history';

export type PaidRule = 'item_already_paid' | 'payments_unknown';

/** Why the line has to stay as it is for the sake of whoever has paid; null when it may change. */
export function paidRuleOf(db: LocalDb, { id, orderId }: { id: string; orderId: string }): PaidRule | null {
  if (hasUnknownPayments(db, orderId)) return 'payments_unknown';
  return paidItemQuantitiesOf(db, orderId).get(id) ? 'item_already_paid' : null;
}
