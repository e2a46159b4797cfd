import type { LocalDb } from '../store/local-db';
import { CARD_ISSUE_KEY, ISSUE_SOURCES } from './issue-sources';

/** Whose trouble is over. What the till gave up by itself stays: nothing here undoes that. */
const OVER = [
  `source = 'command' AND NOT EXISTS (SELECT 1 FROM outbox_command AS found
    WHERE found.id = source_key AND found.state = 'flagged')`,
  `source = 'divergence' AND NOT EXISTS (SELECT 1 FROM divergence AS found
    WHERE source_key IN (found.order_id, found.id))`,
  `source = 'document' AND NOT EXISTS (SELECT 1 FROM print_ledger AS found
    WHERE found.id = source_key AND found.status = 'needs_check')`,
  `source = 'card' AND NOT EXISTS (SELECT 1 FROM card_tx AS found
    WHERE found.state = 'unknown' AND source_key IN (found.id, ${CARD_ISSUE_KEY}))`,
  `source = 'charge' AND NOT EXISTS (SELECT 1 FROM card_tx AS found
    WHERE found.id = source_key AND ${ISSUE_SOURCES.charge.where})`,
  // Recorded after all, or back with the guest: whoever refunds it now gives the money back twice.
  `source = 'payment' AND NOT EXISTS (SELECT 1 FROM local_payment AS found
    WHERE found.id = source_key AND (found.refused_rule IS NOT NULL OR found.synced_at IS NULL))`,
];

/** How many issues the office holds open that are over here: it is about to hear so. */
export const overCount = (db: LocalDb): number =>
  db.all<{ n: number }>(
    `SELECT COUNT(*) AS n FROM device_issue WHERE reported_at IS NOT NULL AND (source = 'settling' OR ${OVER.join(' OR ')})`,
  )[0]!.n;

/** Answers how many issues are over since the last time. The cloud has yet to hear of them. */
export const startSettlingIssues = (db: LocalDb): number =>
  db.run(`UPDATE device_issue SET source = 'settling', source_key = id WHERE ${OVER.join(' OR ')}`);

interface SettlingBatch {
  /** The till in whose name they were reported. */
  terminalId: string;
  ids: string[];
}

/** The oldest first, of one till at a time. Those that no till has reported count as those of `terminalId`. */
export function nextSettlingBatch(
  db: LocalDb,
  terminalId: string | null,
  limit: number,
  passedOver: readonly string[] = [],
): SettlingBatch | null {
  const waiting = db
    .all<{ id: string; terminalId: string | null }>(
      `SELECT id, COALESCE(reported_terminal_id, ?) AS terminalId FROM device_issue
        WHERE source = 'settling' ORDER BY first_seen_at, id`,
      [terminalId],
    )
    .filter((issue) => issue.terminalId !== null && !passedOver.includes(issue.terminalId));
  const till = waiting[0]?.terminalId;
  if (till == null) return null;
  const ids = waiting.filter((issue) => issue.terminalId === till).map(({ id }) => id);
  return { terminalId: till, ids: ids.slice(0, limit) };
}

/** Answers how many there were left to forget. */
export const forgetSettledIssues = (db: LocalDb, ids: readonly string[]): number =>
  db.run(`DELETE FROM device_issue WHERE source = 'settling' AND id IN (SELECT value FROM json_each(?))`, [
    JSON.stringify(ids),
  ]);
