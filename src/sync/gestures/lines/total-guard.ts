import { MAX_ORDER_CENTS } from '../../../domain/money/cents';
import type { LocalDb } from '../../../store/local-db';
import { RefusedGestureError } from '../refused-gesture';

const TOTAL = `SELECT TOTAL(CAST(unit_price_cents AS REAL) * quantity) AS cents FROM work_order_item
  WHERE order_id = ? AND status <> 'deleted'`;

/** Asked after writing, in the gesture's transaction: a slip on the keypad makes a bill that the cloud can't hold. */
export function refuseHugeTotal(db: LocalDb, orderId: string): void {
  const { cents } = db.all<{ cents: number }>(TOTAL, [orderId])[0]!;
  if (cents > MAX_ORDER_CENTS)
    throw new RefusedGestureError('total_too_high', `Order ${orderId} would come to ${cents} cents`);
}
