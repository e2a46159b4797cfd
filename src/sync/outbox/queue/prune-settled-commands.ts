import type { LocalDb } from '../../../store/local-db';
import { UNPAID_CLOSING_RULE } from './command-state';

const DAY_MS = 86_400_000;
export const DONE_COMMAND_RETENTION_MS = 7 * DAY_MS;

const IS_OPEN_ORDER = `IN (SELECT id FROM work_order WHERE status = 'open')`;

/** Forgets what was done more than a week ago, but for open orders and what nobody has seen to. Discarded commands stay: people ask about them. */
export function pruneSettledCommands(db: LocalDb, now: number): number {
  const cutoff = new Date(now - DONE_COMMAND_RETENTION_MS).toISOString();
  return db.transaction(() => {
    const commands = db.run(
      `DELETE FROM outbox_command
        WHERE state = 'done' AND updated_at < ?1 AND occurred_at < ?1 AND (rule IS NOT '${UNPAID_CLOSING_RULE}' OR seen_at IS NOT NULL)
          AND (order_id IS NULL OR order_id NOT ${IS_OPEN_ORDER})`,
      [cutoff],
    );
    return commands + pruneLanRows(db, cutoff);
  });
}

/** Forgets old marks of printed sheets, and the cloud's copies of orders that are over. */
export function pruneLanRows(db: LocalDb, cutoff: string): number {
  const marks = db.run('DELETE FROM printed_command WHERE printed_at < ?', [cutoff]);
  const copies = db.run(`DELETE FROM server_order_snapshot WHERE updated_at < ? AND order_id NOT ${IS_OPEN_ORDER}`, [
    cutoff,
  ]);
  return marks + copies;
}
