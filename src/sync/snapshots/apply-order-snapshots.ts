import { orderItemVatRateToBasisPoints } from '../../domain/money/vat-basis-points';
import { isLive, isTopLevel } from '../../domain/order-lines/order-item';
import { readCover } from '../../store/catalogue/readers/menus';
import type { LocalDb } from '../../store/local-db';
import { markPaidCentsAskedAt, readOrder, upsertOrder, type WorkOrder } from '../../store/orders/work-order';
import { readItems, removeItemsAbsentFrom, upsertItem, type WorkOrderItem } from '../../store/orders/work-order-item';
import { readOrderPayments } from '../../store/payments/local-payment';
import type { OrderSnapshot, OrderSnapshotItem } from '../outbox/order-snapshot';
import { hasConfirmedSince, hasUnsettledCommands } from '../outbox/queue/outbox-queries';
import { saveServerSnapshot, serverSnapshotIsStale } from '../outbox/server-snapshots';
import { withPaymentsTakenHere } from './payments-taken-here';

/** How long after a question the confirmation of a gesture makes the answer doubtful. */
export const CONFIRMED_SINCE_WINDOW_MS = 120_000;

/** A handheld has its orders from its mother till, everybody else from the cloud. */
export type SnapshotSource = 'server' | 'mother';

export interface SnapshotOptions {
  source?: SnapshotSource;
  /** It waited for the gestures on the order to be settled, so their confirmation doesn't make it doubtful. */
  held?: boolean;
}

export interface AppliedSnapshots {
  /** The orders that are now as their snapshots say. */
  applied: string[];
  skipped: string[];
}

export function applyOrderSnapshots(
  db: LocalDb,
  snapshots: readonly OrderSnapshot[],
  options?: SnapshotOptions,
): AppliedSnapshots {
  const result: AppliedSnapshots = { applied: [], skipped: [] };
  for (const snapshot of snapshots) {
    const outcome = applyOrderSnapshot(db, snapshot, options) ? result.applied : result.skipped;
    outcome.push(snapshot.id);
  }
  return result;
}
