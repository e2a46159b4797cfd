import { isRecord, parseJson } from '../../domain/json';
import { isLive, type OrderItemStatus } from '../../domain/order-lines/order-item';
import type { LocalDb } from '../../store/local-db';
import { isHandheldDevice, readSelectedTerminalId } from '../../store/settings/session-choice';
import { doneInLane } from '../outbox/queue/outbox-queries';
import { localOrderSnapshot } from './local-order-snapshot';
import type { OrderSnapshot, OrderSnapshotItem } from './order-snapshot';
import { withDishesOf } from './with-dishes-of';

const leaveTo = (db: LocalDb, terminalId: string | null, commandId: string): void =>
  void db.run('UPDATE outbox_command SET forwarding_terminal_id = ? WHERE id = ?', [terminalId, commandId]);

/** Notes on a handheld that the cloud hears of the command from the mother till. */
export const markTakenByMother = (db: LocalDb, commandId: string): void =>
  leaveTo(db, readSelectedTerminalId(db), commandId);

const MAKES_DISH: readonly string[] = ['addOrderItem', 'addFreeOrderItem', 'addOrderCourse'];

/**
 * What she took from here and the cloud hasn't been seen to know: the dishes by the commands that made them, what became
 * of dishes, and where the guests have moved.
 */
export function takenByMother(db: LocalDb, orderId: string) {
  const made = new Map<string, string>();
  const statuses = new Map<string, { status: OrderItemStatus; commandId: string }>();
  let move: { tableId: string; commandId: string } | null = null;
  for (const { id, kind, forwardingTerminalId, variables } of doneInLane(db, orderId)) {
    // Whatever table they sat at before, they have left.
    if (kind === 'moveOrderToTable') move = null;
    const input = forwardingTerminalId === null ? null : parseJson(variables);
    if (!isRecord(input)) continue;
    if (MAKES_DISH.includes(kind)) made.set(String(input.id), id);
    if (kind === 'removeOrderItem') statuses.set(String(input.id), { status: 'deleted', commandId: id });
    if (kind === 'moveOrderToTable') move = { tableId: String(input.tableId), commandId: id };
    if (kind !== 'submitOrder') continue;
    for (const dishId of [input.itemIds ?? []].flat()) statuses.set(String(dishId), { status: 'fired', commandId: id });
  }
  return { made, statuses, move };
}

/** The commands behind it. */
export function commandsTakenByMother(db: LocalDb, orderId: string): Set<string> {
  const { made, statuses, move } = takenByMother(db, orderId);
  const became = [...statuses.values(), ...(move ? [move] : [])];
  return new Set([...made.values(), ...became.map(({ commandId }) => commandId)]);
}

/** Those of them that a telling of the order shows nothing of. */
export function untoldIn(
  db: LocalDb,
  { id: orderId, items, tableId }: Pick<OrderSnapshot, 'id' | 'items' | 'tableId'>,
): Set<string> {
  const told = new Map(items.map(({ id, status }) => [id, status]));
  const { made, statuses, move } = takenByMother(db, orderId);
  const isTold = (id: string, status: OrderItemStatus) =>
    status === 'deleted' ? !told.has(id) || told.get(id) === status : told.has(id) && told.get(id) !== 'new';
  return new Set([
    ...[...made].flatMap(([id, commandId]) => (told.has(id) ? [] : commandId)),
    ...[...statuses].flatMap(([id, { status, commandId }]) => (isTold(id, status) ? [] : commandId)),
    ...(move && move.tableId !== tableId ? [move.commandId] : []),
  ]);
}

/**
 * She is there, and what she took is no longer as it was sent: the cloud didn't want it, or somebody has changed it since.
 * From now on the order is as others tell it.
 */
export function followMotherOn(db: LocalDb, { id: orderId, items, tableId }: OrderSnapshot): void {
  const told = new Map(items.map(({ id, status }) => [id, status]));
  const { made, statuses, move } = takenByMother(db, orderId);
  if (move && move.tableId !== tableId) leaveTo(db, null, move.commandId);
  for (const [id, commandId] of made) if (!told.has(id)) leaveTo(db, null, commandId);
  for (const [id, { status, commandId }] of statuses) {
    if (told.has(id) && told.get(id) !== status) leaveTo(db, null, commandId);
  }
}

/**
 * The order as the cloud tells it, with what only the mother till knows from here: she may be gone before she has told.
 * A waiter would type dishes again that are missing from the screen, and send those again that she has printed.
 */
export function withDishesTakenByMother(db: LocalDb, snapshot: OrderSnapshot): OrderSnapshot {
  if (!isHandheldDevice(db)) return snapshot;
  const { made, statuses, move } = takenByMother(db, snapshot.id);
  if (made.size + statuses.size === 0 && move === null) return snapshot;
  const listed = new Set(snapshot.items.map(({ id }) => id));
  const untold = untoldIn(db, snapshot);
  // From now on the cloud may take such a line away.
  for (const id of commandsTakenByMother(db, snapshot.id)) if (!untold.has(id)) leaveTo(db, null, id);

  const here = localOrderSnapshot(db, snapshot.id, snapshot.askedAt)?.items ?? [];
  const taken = here.flatMap((line): OrderSnapshotItem[] => {
    const dishId = line.parentOrderItemId ?? line.id;
    if (!made.has(dishId) && !listed.has(dishId)) return [];
    if (line.status === statuses.get(dishId)?.status) return [line];
    // What was sent to the kitchen by way of the cloud, it has passed over.
    return made.has(dishId) && isLive(line) ? [{ ...line, status: 'new' }] : [];
  });
  return withDishesOf(snapshot, taken);
}
