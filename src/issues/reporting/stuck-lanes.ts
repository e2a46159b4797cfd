import type { GraphqlExecutor } from '../../api/graphql-executor';
import { ReportDeviceIssueLanesDocument, type DeviceIssueLane } from '../../api/operations/tills/device-issues';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { discardPreviewOf, type FlaggedCommand } from '../../sync/send/discards/discard-scope';
import { currentTill, tillsReportedAs, type Till } from './reported-as';

export const MAX_LANES_PER_REPORT = 200;

/** What each stuck command that the office knows of would take with it. */
export const stuckLanes = (db: LocalDb, { terminalId }: Till): DeviceIssueLane[] =>
  db
    .all<FlaggedCommand & { issueId: string }>(
      `SELECT issue.id AS issueId, command.id, command.kind, command.order_id AS orderId, command.rule
        FROM outbox_command AS command
        JOIN device_issue AS issue ON issue.source = 'command' AND issue.source_key = command.id
        WHERE command.state = 'flagged' AND command.order_id IS NOT NULL AND issue.reported_at IS NOT NULL
          AND COALESCE(issue.reported_terminal_id, ?1) = ?1
        ORDER BY command.seq LIMIT ${MAX_LANES_PER_REPORT}`,
      [terminalId],
    )
    .map(({ issueId, ...command }) => ({ id: issueId, ...discardPreviewOf(db, command) }));

/** Lets whoever decides in the office see what a discard means. */
export async function reportStuckLanes(executor: GraphqlExecutor, db: LocalDb): Promise<void> {
  const current = currentTill(db);
  if (current === null) return;
  for (const till of tillsReportedAs(db, current)) {
    const lanes = stuckLanes(db, till);
    if (lanes.length === 0) continue;
    try {
      await executor.execute(ReportDeviceIssueLanesDocument, { input: { ...till, lanes } });
    } catch (error) {
      log.warn('anomalie: corsie ferme non dette al server', messageOf(error));
    }
  }
}
