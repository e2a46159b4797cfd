import type { JsonObject } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { newId } from '../../../platform/random/new-id';
import { DiskError } from '../../../store/db/disk-error';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import {
  discardCommandsWith,
  discardFlagged,
  markUnanswered,
  retryFlagged,
  reviseUnsent,
  sendAnew,
} from '../../../sync/outbox/queue/command-moves';
import { readCommand } from '../../../sync/outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../sync/outbox/queue/queued-command';
import { dependentsOfAdd, foldIntoUnsentAdd, HOURS_BESIDE_RULE } from '../gestures/segment-commands';
import { requestFieldWorksPull } from '../pull/field-works-loop';
import { CORRECTED_ELSEWHERE_RULE, type ToldQuantity } from '../send/telling/tell-quantity';
import { isWholeWorkRefused, waitingBehind, type WorkQueueIssue } from './work-queue-issues';

/** Sends the gesture again; false, and nothing has changed, when it isn't stuck any more. */
export const retryWorkQueueIssue = (db: LocalDb, issue: WorkQueueIssue): boolean =>
  settle(db, issue, (command) => {
    const hours = addedHours(issue);
    if (issue.rule === HOURS_BESIDE_RULE) return reviseUnsent(db, issue.id, besideAllOthers(command));
    // Refused hours leave with what the technician has corrected since.
    if (hours && foldIntoUnsentAdd(db, hours.workId, hours.segmentId, {})) return;
    retryFlagged(db, issue.id);
    if (issue.rule === CORRECTED_ELSEWHERE_RULE) correctAnew(db, issue.workId!, command);
    // The cloud may have got these already. The trace keeps later corrections out of a command that it won't read again.
    if (hours) markUnanswered(db, issue.id, command.lastError ?? '');
  });

/**
 * Colleagues may have seen the line before it was taken away, and would take it for one that nobody has corrected. Under the
 * command's old id the cloud would add no other.
 */
function correctAnew(db: LocalDb, workId: string, { id, variables }: QueuedCommand): void {
  const { wasTried: _, ...said } = JSON.parse(variables) as ToldQuantity;
  const { input } = said;
  sendAnew(db, id, said);
  const ids = [input.id, newId()];
  db.run('UPDATE outbox_command SET variables = replace(variables, ?, ?) WHERE order_id = ?', [
    ...ids,
    workLaneOf(workId),
  ]);
  db.run('UPDATE field_work SET snapshot = replace(snapshot, ?, ?) WHERE id = ?', [...ids, workId]);
}

/** Whoever insists has worked these hours too. */
function besideAllOthers({ variables }: QueuedCommand): object {
  const { beside: _, theirs: __, ...said } = JSON.parse(variables) as JsonObject;
  return said;
}

/** Gives the gesture up with all that makes no sense without it: with hours that never arrived all that was done to them since. */
export function discardWorkQueueIssue(db: LocalDb, issue: WorkQueueIssue): boolean {
  const isDiscarded = settle(db, issue, (command) => {
    discardFlagged(db, issue.id);
    if (isWholeWorkRefused(issue)) {
      const behind = waitingBehind(db, command.orderId!, command).map(({ id }) => id);
      discardCommandsWith(db, behind, `discarded with ${issue.id}: the server takes nothing of this work`);
    }
    const hours = addedHours(issue);
    if (!hours) return;
    const dependents = dependentsOfAdd(db, workLaneOf(hours.workId), hours.segmentId);
    discardCommandsWith(
      db,
      dependents.map(({ id }) => id),
      `discarded with ${issue.id}: the server never had segment ${hours.segmentId}`,
    );
  });
  // Until then the work looks as if the gesture had been accepted, and a refused "Fatto" can't be pressed again.
  if (isDiscarded) requestFieldWorksPull();
  return isDiscarded;
}

function addedHours({ kind, workId, segmentId }: WorkQueueIssue): { workId: string; segmentId: string } | null {
  return kind === 'addWorkSegment' && workId !== null && segmentId !== null ? { workId, segmentId } : null;
}

/** Somebody may have settled the gesture since it was listed. */
function settle(db: LocalDb, { id }: WorkQueueIssue, moves: (command: QueuedCommand) => void): boolean {
  const command = readCommand(db, id);
  if (command?.state !== 'flagged') return false;
  try {
    db.transaction(() => moves(command));
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('sync: gesto fermo di un intervento non aggiornato', { id, message: messageOf(error) });
    return false;
  }
  return true;
}
