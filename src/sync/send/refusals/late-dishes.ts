import { soldDishes } from '../../../domain/order-lines/sold-dish';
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
  for (const { id: lineId, name, quantity, unitPriceCents } of soldDishes(readItems(db, orderId))) {
    const first = late.find((command) => {
      const input = inputOf<LineInput>(command);
      return input.id === lineId && input.quantity !== undefined;
    });
    const units = first ? quantity - unitsOnBill(db, orderId, lineId, first) : 0;
    if (first && units > 0) {
      found.set(first.id, { what: `${units} ${name}`, lineId, cents: Math.round(unitPriceCents * units) });
    }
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
