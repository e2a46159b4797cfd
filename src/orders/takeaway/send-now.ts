import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId, upsertOrder } from '../../store/orders/work-order';
import { doSubmitOrder } from '../../sync/gestures/kitchen/submit-order';
import { closeIfPaidAhead } from '../../sync/gestures/order/settled-order';
import { orderFailureText } from '../cancel/cancel-order';

/** Has the kitchen begin an order before its time. Answers what the operator should know, or null. */
export function sendNow(db: LocalDb, askedId: string): string | null {
  const orderId = resolveOrderId(db, askedId) ?? askedId;
  try {
    return db.transaction(() => {
      const { notice } = doSubmitOrder(db, orderId, { mode: 'print' });
      // The cloud does the same by itself when it hears of the sending.
      upsertOrder(db, { ...readOrder(db, orderId)!, kitchenReleaseAt: null });
      closeIfPaidAhead(db, orderId);
      return notice;
    });
  } catch (error) {
    log.error('asporto/domicilio: ordine non mandato in cucina', error);
    return orderFailureText(db, orderId, error);
  }
}
