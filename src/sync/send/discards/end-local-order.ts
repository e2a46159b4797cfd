import type { OrderStatus } from '../../../api/schema-enums';
import type { LocalDb } from '../../../store/local-db';
import { noteOrdersTouched } from '../../outbox/orders-touched';
import { dropHeldSnapshot } from '../../snapshots/held-snapshots';

/** Takes an order from the open ones for a reason that the cloud won't tell again. */
export function endLocalOrder(db: LocalDb, orderId: string, status: OrderStatus): void {
  // What was held is older than the reason.
  dropHeldSnapshot(db, orderId);
  const changed = db.run('UPDATE work_order SET status = ?, local_updated_at = ? WHERE id = ? AND status <> ?', [
    status,
    new Date().toISOString(),
    orderId,
    status,
  ]);
  if (changed > 0) noteOrdersTouched([orderId]);
}
