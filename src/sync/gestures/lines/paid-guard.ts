import type { LocalDb } from '../../../store/local-db';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import { hasUnknownPayments } from '../../../store/payments/collected-money';
import { paidRuleOf } from '../../../store/payments/paid-lines';
import { paidItemQuantitiesOf } from '../../../store/payments/payment-history';
import { RefusedGestureError } from '../refused-gesture';

type Line = Pick<WorkOrderItem, 'id' | 'orderId'>;

/** Asked right before writing: a guest may have paid while a dialog was open or somebody was looked for. */
export function refuseChangeOfPaid(db: LocalDb, line: Line): void {
  const rule = paidRuleOf(db, line);
  if (rule !== null) throw new RefusedGestureError(rule, `Row ${line.id} cannot change: ${rule}`);
}

/** More guests may join those who have paid their cover. */
export function refuseFewerThanPaid(db: LocalDb, cover: Line & Pick<WorkOrderItem, 'quantity'>, people: number): void {
  if (people >= cover.quantity) return;
  if (hasUnknownPayments(db, cover.orderId) || people < (paidItemQuantitiesOf(db, cover.orderId).get(cover.id) ?? 0)) {
    refuseChangeOfPaid(db, cover);
  }
}
