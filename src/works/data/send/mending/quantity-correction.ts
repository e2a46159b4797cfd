import { parseJson } from '../../../../domain/json';
import type { LocalDb } from '../../../../store/local-db';
import { discardCommandsWith, flag } from '../../../../sync/outbox/queue/command-moves';
import { QUEUED, UNSETTLED } from '../../../../sync/outbox/queue/command-state';
import type { QueuedCommand } from '../../../../sync/outbox/queue/queued-command';
import type { Mending, Refused } from '../refused';
import { readWorkOf } from './read-work';

// Another quantity is another line: one command takes the old line away, and the next one adds the new. Only together do
// they make sense. One alone would bill a service twice, or not at all.

/** Marks the second half of a correction whose first half waits for a person. */
export const WITH_ITS_REMOVAL_RULE = 'with_its_removal';
/** Two people have corrected the same quantity. */
export const CORRECTED_ELSEWHERE_RULE = 'work_quantity_corrected_elsewhere';

interface NewLine {
  commandId: string;
  productId: string;
  quantity: string;
}

/** What the same gesture adds in the place of the line that it removes. */
function newLineOf(db: LocalDb, { orderId, seq, occurredAt }: QueuedCommand): NewLine | null {
  const [next] = db.all<{ id: string; kind: string; variables: string }>(
    `SELECT id, kind, variables FROM outbox_command
      WHERE order_id = ? AND seq > ? AND occurred_at = ? AND state IN ${QUEUED} ORDER BY seq LIMIT 1`,
    [orderId, seq, occurredAt],
  );
  if (next?.kind !== 'addWorkProduct') return null;
  const { input } = parseJson(next.variables) as { input: Omit<NewLine, 'commandId'> };
  return { ...input, commandId: next.id };
}

/** The new line isn't added before somebody has decided about the old one. */
export function flagCorrection(db: LocalDb, removal: QueuedCommand, reason: string): void {
  const line = newLineOf(db, removal);
  if (line) flag(db, line.commandId, reason, WITH_ITS_REMOVAL_RULE);
}

/** The other half of a refused correction. */
export const secondHalfOf = (db: LocalDb, { orderId, occurredAt }: QueuedCommand): string[] =>
  db
    .all<{ id: string }>(
      `SELECT id FROM outbox_command
        WHERE order_id = ? AND occurred_at = ? AND state = 'flagged' AND rule = '${WITH_ITS_REMOVAL_RULE}'`,
      [orderId, occurredAt],
    )
    .map(({ id }) => id);

/** The line is gone. When somebody else has put theirs in its place, one of the two quantities is wrong. */
export async function correctedElsewhere(refused: Refused): Promise<Mending> {
  const { db, command, variables } = refused;
  const mine = newLineOf(db, command);
  if (!mine || discardRefusedLine(db, command, variables.id as string)) return 'came about';
  const { now } = await readWorkOf(refused);
  const theirs = now?.lines.find(({ productId }) => productId === mine.productId);
  if (!theirs) return 'came about';
  if (Number(theirs.quantity) === Number(mine.quantity)) {
    discardCommandsWith(db, [mine.commandId], 'the same quantity is there already');
    return 'came about';
  }
  const rule = CORRECTED_ELSEWHERE_RULE;
  return { ask: { ...variables, id: theirs.id }, rule, reason: `${rule}: ${theirs.quantity} ${mine.quantity}` };
}

/** The line never arrived, since the cloud refused it: its correction stands for both. */
function discardRefusedLine(db: LocalDb, { orderId }: QueuedCommand, lineId: string): boolean {
  const refused = db.all<{ id: string }>(
    `SELECT id FROM outbox_command WHERE order_id = ? AND kind = 'addWorkProduct' AND state = 'flagged'
      AND state IN ${UNSETTLED} AND CASE WHEN json_valid(variables) THEN variables ->> '$.input.id' END = ?`,
    [orderId, lineId],
  );
  return (
    discardCommandsWith(
      db,
      refused.map(({ id }) => id),
      `corrected since: the server never had line ${lineId}`,
    ) > 0
  );
}
