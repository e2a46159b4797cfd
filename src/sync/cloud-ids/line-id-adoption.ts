import type { ServerModifier, ServerOrder } from '../../api/operations/orders/orders';
import { parseJson } from '../../domain/json';
import { isLive } from '../../domain/order-lines/order-item';
import type { LocalDb } from '../../store/local-db';
import type { LineRename } from './line-renames';
import { UNSETTLED } from '../outbox/queue/command-state';
import type { QueuedCommand } from '../outbox/queue/queued-command';

type Line = Pick<ServerModifier, 'id' | 'name' | 'parentOrderItemId' | 'type' | 'vatRate'>;

const isModifierOf = ({ parentOrderItemId }: Line, dishId: unknown) => parentOrderItemId === dishId;
const isOfType = (type: Line['type']) => (line: Line) => line.type === type;

/** The lines that a command makes in the cloud besides the one whose id it gives. The till has made them long before. */
const MADE_BESIDE: Partial<Record<string, (line: Line, givenId: unknown) => boolean>> = {
  createOrder: isOfType('cover'),
  setOrderPeople: isOfType('cover'),
  addOrderItem: isModifierOf,
  setOrderItemModifiers: isModifierOf,
  applyOrderDiscount: isOfType('discount'),
  setOrderDelivery: isOfType('delivery_fee'),
};

/**
 * Gives those lines the ids that the cloud has chosen for them, here and in what is still to be sent: the cloud refuses a
 * payment or a new price for a line that it doesn't know. Runs in the transaction that settles the answer.
 */
export function adoptServerLineIds(db: LocalDb, { kind, variables }: QueuedCommand, order: ServerOrder): LineRename[] {
  const isMadeBeside = MADE_BESIDE[kind];
  if (!isMadeBeside) return [];
  const { id: givenId } = parseJson(variables) as { id?: unknown };
  const here = linesInOrderOfMaking(db, order.id);
  // A command is settled even when its answer can't be read as a whole order.
  const there = (order.items ?? []).flatMap(({ modifiers = [], ...line }) => [line, ...modifiers]);
  // They stand behind the line with the given id, and nobody else's do yet.
  const madeBeside = (lines: readonly Line[], others: readonly Line[]) =>
    lines
      .slice(lines.findIndex(({ id }) => id === givenId) + 1)
      .filter((line) => isMadeBeside(line, givenId) && !others.some(({ id }) => id === line.id));

  const unnamed = madeBeside(here, there);
  const renames = madeBeside(there.filter(isLive), here).flatMap((line): LineRename[] => {
    const place = unnamed.findIndex((twin) => isSameLine(line, twin));
    return place < 0 ? [] : [{ from: unnamed.splice(place, 1)[0]!.id, to: line.id }];
  });
  for (const rename of renames) renameLine(db, order.id, rename);
  return renames;
}

/** But for the discounts whose id the cloud is still to be given. */
const linesInOrderOfMaking = (db: LocalDb, orderId: string): Line[] =>
  db.all(
    `SELECT id, name, parent_id AS parentOrderItemId, type, vat_rate_basis_points / 100.0 AS vatRate
      FROM work_order_item AS line
      WHERE order_id = ?1 AND (type <> 'discount' OR NOT EXISTS (
        SELECT 1 FROM outbox_command
        WHERE order_id = ?1 AND state IN ${UNSETTLED} AND kind = 'applyOrderDiscount' AND instr(variables, line.id)))
      ORDER BY rowid`,
    [orderId],
  );

/** There is one cover line and one delivery fee, a share of a discount for each rate, and any number of modifiers. */
function isSameLine(one: Line, other: Line): boolean {
  if (one.type === 'discount') return one.vatRate === other.vatRate;
  return one.parentOrderItemId === null || one.name === other.name;
}

export function renameLine(db: LocalDb, orderId: string, { from, to }: LineRename): void {
  db.run('UPDATE work_order_item SET id = ? WHERE id = ?', [to, from]);
  db.run('UPDATE work_order_item SET parent_id = ? WHERE order_id = ? AND parent_id = ?', [to, orderId, from]);
  db.run(
    `UPDATE outbox_command SET variables = replace(variables, ?, ?) WHERE order_id = ? AND state IN ${UNSETTLED}`,
    [JSON.stringify(from), JSON.stringify(to), orderId],
  );
}
