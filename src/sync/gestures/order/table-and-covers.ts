import type { LocalDb } from '../../../store/local-db';
import { readItems, upsertItem } from '../../../store/orders/work-order-item';
import { moveOrderToTableCommand, setOrderPeopleCommand } from '../../outbox/commands/order-commands';
import { tableLaneToWaitFor } from '../../outbox/queue/lanes-to-wait-for';
import { changeOrder, rewriteOrder, type ForwardedGesture } from '../gesture';
import { refuseOrphanedDiscount } from '../lines/discount-guard';
import { refuseFewerThanPaid } from '../lines/paid-guard';
import { refuseHugeTotal } from '../lines/total-guard';
import { liveCoverOf, newCoverLine, type CoverProduct } from './cover-line';

export interface TableMove {
  orderId: string;
  tableId: string;
}

export interface CoversChange {
  orderId: string;
  people: number;
  /** For an order that has no cover line yet. */
  cover?: CoverProduct;
}

export function doMoveOrderToTable(db: LocalDb, { orderId, tableId }: TableMove, forwarded?: ForwardedGesture): void {
  changeOrder(db, orderId, forwarded, (order, on, queue) => {
    rewriteOrder(db, order, on, { tableId });
    const waitsForLane = tableLaneToWaitFor(db, tableId, orderId);
    queue({ ...moveOrderToTableCommand({ ...on, tableId }), waitsForLane });
  });
}

export function doSetOrderPeople(
  db: LocalDb,
  { orderId, people, cover }: CoversChange,
  forwarded?: ForwardedGesture,
): void {
  if (!Number.isSafeInteger(people) || people < 0) throw new Error(`People ${people} is not a non-negative integer`);
  changeOrder(db, orderId, forwarded, (order, on, queue) => {
    const lines = readItems(db, orderId);
    const coverLine = liveCoverOf(lines);
    if (coverLine) {
      if (!forwarded) refuseFewerThanPaid(db, coverLine, people);
      const changed = { ...coverLine, quantity: people };
      const after = lines.map((line) => (line === coverLine ? changed : line));
      // A handheld has looked at its discounts itself.
      if (!forwarded) refuseOrphanedDiscount('Quantity change', lines, after);
      upsertItem(db, changed);
    } else if (cover) upsertItem(db, newCoverLine(db, on, cover, people));
    rewriteOrder(db, order, on, { people });
    refuseHugeTotal(db, orderId);
    queue(setOrderPeopleCommand({ ...on, people }));
  });
}

/** Seats an order of the counter. Two gestures: an order that has found its table stays there whatever the covers do. */
export function doMoveOrderFromCounter(db: LocalDb, { tableId, ...covers }: TableMove & CoversChange): void {
  doMoveOrderToTable(db, { orderId: covers.orderId, tableId });
  if (covers.people > 0) doSetOrderPeople(db, covers);
}
