import { OrderStatus } from '../../../api/schema-enums';
import { isFiscalReportKind } from '../../../domain/commands/command-kinds';
import type { LocalDb } from '../../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder } from '../../../store/orders/work-order';
import { autoDiscardFlagged, discardAndTell, discardFlagged, discardLaneWith } from '../../outbox/queue/command-moves';
import { notDoneKindsInLane } from '../../outbox/queue/outbox-queries';
import { AUTO_DISCARDABLE, ORDER_LANE_KINDS } from './discardable-kinds';
import { discardScopeOf, laneTakenBy, type DiscardScope, type FlaggedCommand } from './discard-scope';
import { setLocalOrderStatus } from './set-local-order-status';

/** Gives up for good what the cloud refused, and with it whatever makes no sense without it. */
export const discardFlaggedGesture = (db: LocalDb, flagged: FlaggedCommand): DiscardScope =>
  db.transaction(() => {
    // Printed it is, whatever becomes of its report: the office has to know that the books lack it.
    if (isFiscalReportKind(flagged.kind)) discardAndTell(db, flagged.id);
    else discardFlagged(db, flagged.id);
    return discardItsOrder(db, flagged);
  });

/** The same without a person. Null when one has to decide: the lane holds money, a closing or a cancellation. */
export function autoDiscardFlaggedGesture(db: LocalDb, flagged: FlaggedCommand, reason: string): DiscardScope | null {
  const { id, orderId } = flagged;
  // The flagged command is one of the lane's.
  if (orderId === null || !notDoneKindsInLane(db, orderId).every((kind) => AUTO_DISCARDABLE.has(kind))) return null;
  return db.transaction(() => {
    autoDiscardFlagged(db, id, reason);
    return discardItsOrder(db, flagged);
  });
}

/** Runs in the transaction that discards the command. */
export function discardItsOrder(db: LocalDb, flagged: FlaggedCommand): DiscardScope {
  const scope = discardScopeOf(db, flagged);
  const lane = laneTakenBy(flagged);
  if (lane === null) return scope;
  const reason = `discarded with ${flagged.kind} ${flagged.id}: the server will never have this order`;
  discardLaneWith(db, flagged.id, lane, ORDER_LANE_KINDS, reason);
  if (scope.kept === 0 && readOrder(db, lane)?.status === OPEN_ORDER_STATUS) {
    setLocalOrderStatus(db, lane, OrderStatus.Canceled);
  }
  return scope;
}
