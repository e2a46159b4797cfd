import { parseJson } from '../../../../domain/json';
import type { FieldLine } from '../../../../domain/works/field-work';
import type { LocalDb } from '../../../../store/local-db';
import { discardCommandsWith, flag } from '../../../../sync/outbox/queue/command-moves';
import { UNSETTLED } from '../../../../sync/outbox/queue/command-state';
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

interface Half {
  id: string;
  kind: string;
  state: string;
  rule: string | null;
  variables: string;
}

type Place = Pick<QueuedCommand, 'orderId' | 'seq' | 'occurredAt'>;

/** The two halves stand side by side in their lane. Another correction may be of the same instant. */
const halfBeside = (db: LocalDb, { orderId, seq, occurredAt }: Place, side: 'before' | 'behind'): Half | undefined =>
  db
    .all<Half & { occurredAt: string }>(
      `SELECT id, kind, state, rule, variables, occurred_at AS occurredAt FROM outbox_command
        WHERE order_id = ? AND ${side === 'before' ? 'seq < ? ORDER BY seq DESC' : 'seq > ? ORDER BY seq'} LIMIT 1`,
      [orderId, seq],
    )
    .find((half) => half.occurredAt === occurredAt);

/** What the same gesture adds in the place of the line that it removes. */
function newLineOf(db: LocalDb, removal: QueuedCommand): NewLine | null {
  const next = halfBeside(db, removal, 'behind');
  if (next?.kind !== 'addWorkProduct' || (next.state !== 'pending' && next.state !== 'sending')) return null;
  const { input } = parseJson(next.variables) as { input: Omit<NewLine, 'commandId'> };
  return { ...input, commandId: next.id };
}

/** The new line isn't added before somebody has decided about the old one. */
export function flagCorrection(db: LocalDb, removal: QueuedCommand, reason: string): void {
  const line = newLineOf(db, removal);
  if (line) flag(db, line.commandId, reason, WITH_ITS_REMOVAL_RULE);
}

/** The other half of a refused correction. */
export function secondHalfOf(db: LocalDb, removal: QueuedCommand): string[] {
  const next = halfBeside(db, removal, 'behind');
  return next?.state === 'flagged' && next.rule === WITH_ITS_REMOVAL_RULE ? [next.id] : [];
}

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
  const [line] = db.all<Place & { id: string; rule: string | null }>(
    `SELECT id, rule, order_id AS orderId, seq, occurred_at AS occurredAt FROM outbox_command
      WHERE order_id = ? AND kind = 'addWorkProduct' AND state = 'flagged' AND state IN ${UNSETTLED}
        AND CASE WHEN json_valid(variables) THEN variables ->> '$.input.id' END = ?`,
    [orderId, lineId],
  );
  if (!line) return null;
  const removal = line.rule === WITH_ITS_REMOVAL_RULE ? halfBeside(db, line, 'before') : undefined;
  const reason = `corrected since: the server never had line ${lineId}`;
  discardCommandsWith(db, removal ? [line.id, removal.id] : [line.id], reason);
  return removal ? 'with its removal' : 'alone';
}
