import { grossCentsOf, soldDishes, type SoldDish } from '../../../../domain/order-lines/sold-dish';
import { parseJsonRecord } from '../../../../domain/json';
import type { LocalDb } from '../../../../store/local-db';
import { readItems, type WorkOrderItem } from '../../../../store/orders/work-order-item';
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
  const sold = orderId && soldDishes(readItems(db, orderId)).find((dish) => dish.id === id);
  return sold ? { id, orderId, locationId, ...asLine(sold) } : null;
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

function asLine(sold: SoldDish<WorkOrderItem>) {
  const { dish, options, soldBy, quantity, vatRateBasisPoints: vatRate } = sold;
  const grossCents = grossCentsOf(sold);
  const others = options.filter((option) => option !== soldBy).map((option) => option.name);
  const name = others.length > 0 ? `${sold.name} (${others.join(', ')})` : sold.name;
  const unitPriceCents = Math.max(0, grossCents) / quantity;
  return {
    ...(Number.isInteger(unitPriceCents)
      ? { name, unitPriceCents, quantity }
      : { name: `${quantity} × ${name}`, unitPriceCents: grossCents, quantity: 1 }),
    vatRate,
    note: dish.note ?? undefined,
  };
}
