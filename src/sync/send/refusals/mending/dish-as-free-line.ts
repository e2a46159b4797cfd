import { isLive } from '../../../../domain/order-lines/order-item';
import { parseJsonRecord } from '../../../../domain/json';
import type { LocalDb } from '../../../../store/local-db';
import { readItem, readItems, type WorkOrderItem } from '../../../../store/orders/work-order-item';
import { discardCommandsWith } from '../../../outbox/queue/command-moves';
import { queuedInLane } from '../../../outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../outbox/queue/queued-command';

/** The cloud's input for something that isn't on the menu. */
interface FreeLine {
  id: string;
  orderId: string;
  locationId: string;
  name: string;
  unitPriceCents: number;
  quantity: number;
  vatRate: number;
  note?: string;
}

const FOLDED: ReadonlySet<string> = new Set(['updateOrderItem', 'setOrderItemModifiers']);

/**
 * A dish that the menu no longer has, or no longer so, with the name, price and VAT that the guest saw. Null when it isn't
 * on the bill any more.
 */
export function dishAsFreeLine(db: LocalDb, { orderId, variables }: QueuedCommand): FreeLine | null {
  const { id = '', locationId } = JSON.parse(variables) as { id?: string; locationId: string };
  const dish = readItem(db, id);
  if (dish === null || orderId === null || !isLive(dish)) return null;
  const modifiers = readItems(db, orderId).filter((line) => line.parentId === id && isLive(line));
  return { id, orderId, locationId, ...soldAs(dish, modifiers) };
}

/** What was changed about the dish or one of its options since, and the cloud is yet to hear. */
export function changesOf(db: LocalDb, { id, orderId }: FreeLine): string[] {
  const options = readItems(db, orderId).filter(({ parentId }) => parentId === id);
  const lineIds = new Set<unknown>([id, ...options.map((option) => option.id)]);
  return queuedInLane(db, orderId)
    .filter(({ kind, variables }) => FOLDED.has(kind) && lineIds.has(lineOf(variables)))
    .map((command) => command.id);
}

/** The line says all that already. */
export const foldChangesOf = (db: LocalDb, line: FreeLine): void =>
  void discardCommandsWith(db, changesOf(db, line), `in the free line ${line.id}`);

const lineOf = (variables: string): unknown => parseJsonRecord(variables).id;

function soldAs(dish: WorkOrderItem, modifiers: readonly WorkOrderItem[]) {
  const { quantity, vatRateBasisPoints, note } = dish;
  const grossCents = [dish, ...modifiers].reduce((sum, line) => sum + line.unitPriceCents * line.quantity, 0);
  const chosen = modifiers.map(({ name }) => name).join(', ');
  const name = chosen ? `${dish.name} (${chosen})` : dish.name;
  // A dish that is priced by its options has no rate of its own.
  const vatRate =
    vatRateBasisPoints || (modifiers.find((line) => line.vatRateBasisPoints > 0)?.vatRateBasisPoints ?? 0);
  const unitPriceCents = Math.max(0, grossCents) / quantity;
  return {
    ...(Number.isInteger(unitPriceCents)
      ? { name, unitPriceCents, quantity }
      : { name: `${quantity} × ${name}`, unitPriceCents: grossCents, quantity: 1 }),
    vatRate,
    note: note ?? undefined,
  };
}
