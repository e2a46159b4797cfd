import { messageOf } from '../../../../domain/message-of';
import { orderItemVatRateToBasisPoints } from '../../../../domain/money/vat-basis-points';
import type { LocalDb } from '../../../../store/local-db';
import { log } from '../../../../platform/log';
import { DiskError } from '../../../../store/db/disk-error';
import { resolveOrderId } from '../../../../store/orders/work-order';
import { houseInstant } from '../../../../store/server-clock';
import { refuseHugeTotal } from '../../../../sync/gestures/lines/total-guard';
import { applyOrderSnapshots } from '../../../../sync/snapshots/apply-order-snapshots';
import type { OrderSnapshot, OrderSnapshotItem } from '../../../../sync/snapshots/order-snapshot';
import { InvalidForwardedCommand, isVatRate } from './forwarded-fields';

/** An order that the handheld has from the cloud and this till hasn't read yet. */
export function adoptForwardedOrder(db: LocalDb, snapshot: OrderSnapshot): void {
  if (resolveOrderId(db, snapshot.id) !== null) return;
  try {
    if (!snapshot.items.every(isPossible)) throw new InvalidForwardedCommand('a line that nobody could sell');
    // By a time to come, nothing that the cloud says of the order would count any more.
    const updatedAt = [snapshot.updatedAt, houseInstant()].toSorted()[0]!;
    db.transaction(() => {
      applyOrderSnapshots(db, [{ ...snapshot, updatedAt }]);
      refuseHugeTotal(db, snapshot.id);
    });
  } catch (error) {
    if (error instanceof DiskError) throw error;
    // A handheld of another version may describe an order in another way. Its command then finds no order.
    log.warn('madre: ordine di un palmare non leggibile', { orderId: snapshot.id, error: messageOf(error) });
  }
}

/** Only discounts take something off, and some options of a dish. */
const isPossible = (line: OrderSnapshotItem) =>
  line.quantity >= 0 &&
  (line.unitPriceCents >= 0 || line.type === 'discount' || line.parentOrderItemId !== null) &&
  isVatRate(orderItemVatRateToBasisPoints(line.vatRatePercent));
