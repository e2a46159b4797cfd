import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder } from '../../store/orders/work-order';
import { remainingCentsOf } from '../../store/payments/collected-money';

/** Why "Cassa" and the other buttons that collect money are off; null when they are on. */
export function checkoutOffReason(db: LocalDb, orderId: string, totalCents: number): string | null {
  if (totalCents === 0) return 'questo ordine è a zero';
  if (remainingCentsOf(db, orderId, totalCents) === 0) return 'questo ordine è già stato incassato';
  if (readOrder(db, orderId)?.status !== OPEN_ORDER_STATUS) return 'questo ordine è chiuso';
  return null;
}
