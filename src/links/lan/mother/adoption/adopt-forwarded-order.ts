import { messageOf } from '../../../../domain/message-of';
import type { LocalDb } from '../../../../store/local-db';
import { log } from '../../../../platform/log';
import { resolveOrderId } from '../../../../store/orders/work-order';
import { applyOrderSnapshots } from '../../../../sync/snapshots/apply-order-snapshots';
import type { OrderSnapshot } from '../../../../sync/snapshots/order-snapshot';

/** An order that the handheld has from the cloud and this till hasn't read yet. */
export function adoptForwardedOrder(db: LocalDb, snapshot: OrderSnapshot): void {
  if (resolveOrderId(db, snapshot.id) !== null) return;
  try {
    applyOrderSnapshots(db, [snapshot]);
  } catch (error) {
    // A handheld of another version may describe an order in another way. Its command then finds no order.
    log.warn('madre: ordine di un palmare non leggibile', { orderId: snapshot.id, error: messageOf(error) });
  }
}
