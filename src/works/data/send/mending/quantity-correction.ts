import { parseJson } from '../../../../domain/json';
import type { FieldLine } from '../../../../domain/works/field-work';
import type { LocalDb } from '../../../../store/local-db';
import { discardCommandsWith } from '../../../../sync/outbox/queue/command-moves';
import { UNSETTLED } from '../../../../sync/outbox/queue/command-state';
import {
  flagNewLine,
  halfBeside,
  newLineBehind,
  waitsWithItsRemoval,
} from '../../../../sync/outbox/queue/corrected-quantity';
import type { Place } from '../../../../sync/outbox/queue/corrected-quantity';
import { ruleOfCommand } from '../../../../sync/outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../../sync/outbox/queue/queued-command';
import type { Mending, Refused } from '../refused';
import { readWorkOf } from './read-work';

/** Two people have corrected the same quantity. */
export const CORRECTED_ELSEWHERE_RULE = 'work_quantity_corrected_elsewhere';

interface NewLine {
  commandId: string;
  productId: string;
  quantity: string;
}

/** What the same gesture adds in the place of the line that it removes. */
function newLineOf(db: LocalDb, removal: QueuedCommand): NewLine | null {
  const next = newLineBehind(db, removal);
  if (!next) return null;
  const { input } = parseJson(next.variables) as { input: Omit<NewLine, 'commandId'> };
  return { ...input, commandId: next.id };
}

/** For a removal that was refused just now. */
export const flagCorrection = (db: LocalDb, removal: QueuedCommand, reason: string): void =>
  flagNewLine(db, removal, reason, ruleOfCommand(db, removal.id));

/** The line is gone. When somebody else has put theirs in its place, one of the two quantities is wrong. */
export async function correctedElsewhere(refused: Refused): Promise<Mending> {
  const { db, command, variables } = refused;
  const mine = newLineOf(db, command);
  if (!mine || discardRefusedLine(db, command, variables.id as string) === 'alone') return 'came about';
  const { now, known } = await readWorkOf(refused);
  // The same product may stand on other lines, which nobody has corrected.
  const isTheirs = ({ id, productId }: FieldLine) =>
    productId === mine.productId && !known?.lines.some((line) => line.id === id);
  const theirs = now?.lines.find(isTheirs);
  if (!theirs) return 'came about';
  if (Number(theirs.quantity) === Number(mine.quantity)) {
    discardCommandsWith(db, [mine.commandId], 'the same quantity is there already');
    return 'came about';
  }
  const rule = CORRECTED_ELSEWHERE_RULE;
  return { ask: { ...variables, id: theirs.id }, rule, reason: `${rule}: ${theirs.quantity} ${mine.quantity}` };
}

/**
 * The line never arrived: its correction stands for both. Where it waited with the removal of an older one, that goes too, and
 * what stands in the cloud is a question about the correction.
 */
function discardRefusedLine(
  db: LocalDb,
  { orderId }: QueuedCommand,
  lineId: string,
): 'alone' | 'with its removal' | null {
  const [line] = db.all<Place & { id: string; lastError: string | null }>(
    `SELECT id, last_error AS lastError, order_id AS orderId, seq, occurred_at AS occurredAt FROM outbox_command
      WHERE order_id = ? AND kind = 'addWorkProduct' AND state = 'flagged' AND state IN ${UNSETTLED}
        AND CASE WHEN json_valid(variables) THEN variables ->> '$.input.id' END = ?`,
    [orderId, lineId],
  );
  if (!line) return null;
  const removal = waitsWithItsRemoval(line) ? halfBeside(db, line, 'before') : undefined;
  const reason = `corrected since: the server never had line ${lineId}`;
  discardCommandsWith(db, removal ? [line.id, removal.id] : [line.id], reason);
  return removal ? 'with its removal' : 'alone';
}
