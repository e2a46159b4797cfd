import type { OrderStatus } from '../../../api/schema-enums';
import { houseInstant } from '../../../store/server-clock';
import type { LocalDb } from '../../../store/local-db';
import { noteOrdersTouched } from '../../outbox/orders-touched';
import { dropHeldSnapshot } from '../../snapshots/held-snapshots';

/** Ends an order here, or brings it back, for a reason that the cloud won't tell again. */
export function setLocalOrderStatus(db: LocalDb, orderId: string, status: OrderStatus): void {
  // What was held is older than the reason.
  dropHeldSnapshot(db, orderId);
  const changed = db.run('UPDATE work_order SET status = ?, local_updated_at = ? WHERE id = ? AND status <> ?', [
    status,
    houseInstant(),
    orderId,
    status,
  ]);
  if (changed > 0) noteOrdersTouched([orderId]);
}
