import type { LocalDb } from '../../../store/local-db';
import { flag } from './command-moves';
import type { QueuedCommand } from './queued-command';

// Another quantity is another line: one command takes the old line away, and the next one adds the new. Only together do
// they make sense. One alone would bill a service twice, or not at all.

/** Begins the last error of a new line that waits with the removal of the old one. */
const WITH_ITS_REMOVAL = 'with its removal: ';

interface Half {
  id: string;
  kind: string;
  state: string;
  lastError: string | null;
  variables: string;
}

export type Place = Pick<QueuedCommand, 'orderId' | 'seq' | 'occurredAt'>;

/** The two halves stand side by side in their lane. Another correction may be of the same instant. */
export const halfBeside = (
  db: LocalDb,
  { orderId, seq, occurredAt }: Place,
  side: 'before' | 'behind',
): Half | undefined =>
  db
    .all<Half & { occurredAt: string }>(
      `SELECT id, kind, state, last_error AS lastError, variables, occurred_at AS occurredAt FROM outbox_command
        WHERE order_id = ? AND ${side === 'before' ? 'seq < ? ORDER BY seq DESC' : 'seq > ? ORDER BY seq'} LIMIT 1`,
      [orderId, seq],
    )
    .find((half) => half.occurredAt === occurredAt);

/** What is on its way to take the place of the line that the command removes. */
export function newLineBehind(db: LocalDb, removal: QueuedCommand): Half | null {
  const next = removal.kind === 'removeWorkProduct' ? halfBeside(db, removal, 'behind') : undefined;
  return next?.kind === 'addWorkProduct' && (next.state === 'pending' || next.state === 'sending') ? next : null;
}

/**
 * The new line isn't added before the old one may go. It waits for the same, so that whatever lets one of them leave lets
 * the other.
 */
export function flagNewLine(db: LocalDb, removal: QueuedCommand, reason: string, rule: string | null): void {
  const line = newLineBehind(db, removal);
  if (line) flag(db, line.id, `${WITH_ITS_REMOVAL}${reason}`, rule);
}

/** Whether a flagged command is the second half of a correction, and the first one speaks for both. */
export const waitsWithItsRemoval = ({ lastError }: Pick<QueuedCommand, 'lastError'>): boolean =>
  lastError?.startsWith(WITH_ITS_REMOVAL) ?? false;

/** The other half of a refused correction. */
export function secondHalfOf(db: LocalDb, removal: QueuedCommand): string[] {
  const next = halfBeside(db, removal, 'behind');
  return next?.state === 'flagged' && waitsWithItsRemoval(next) ? [next.id] : [];
}
