import { isLive } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import { readItems } from '../../../store/orders/work-order-item';
import { inputOf, type QueuedCommand } from '../../outbox/queue/queued-command';
import { commandsAboutLine } from '../../outbox/queue/outbox-queries';
import type { OutcomeFacts } from '../../outbox/queue/unseen-outcomes';
import { readServerSnapshot } from '../../snapshots/server-snapshots';

interface LineInput {
  id: string;
  quantity: number;
}

/** Dishes that guests may have eaten and find on no bill, each with the first gesture that came too late for it. */
export function lateDishes(db: LocalDb, orderId: string, late: readonly QueuedCommand[]): Map<string, OutcomeFacts> {
  const found = new Map<string, OutcomeFacts>();
  const lines = readItems(db, orderId).filter(isLive);
  for (const line of lines.filter(({ parentId }) => parentId === null)) {
    const first = late.find((command) => {
      const { id, quantity } = inputOf<LineInput>(command);
      return id === line.id && quantity !== undefined;
    });
    const units = first ? line.quantity - unitsOnBill(db, orderId, line.id, first) : 0;
    if (!first || units <= 0) continue;
    const wholeCents = lines
      .filter(({ id, parentId }) => id === line.id || parentId === line.id)
      .reduce((sum, { unitPriceCents, quantity }) => sum + unitPriceCents * quantity, 0);
    const cents = Math.round((wholeCents * units) / line.quantity);
    found.set(first.id, { what: `${units} ${line.name}`, lineId: line.id, cents });
  }
  return found;
}

/** How many the others know of. */
function unitsOnBill(db: LocalDb, orderId: string, lineId: string, first: QueuedCommand): number {
  if (first.kind !== 'updateOrderItem') return 0;
  const told = commandsAboutLine(db, orderId, lineId).findLast(
    (command) => command.state === 'done' && inputOf<LineInput>(command).quantity !== undefined,
  );
  const listed = readServerSnapshot(db, orderId)?.items.find(({ id }) => id === lineId);
  return (told && inputOf<LineInput>(told).quantity) ?? listed?.quantity ?? Infinity;
}
