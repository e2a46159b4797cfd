import { isOfficeDiscardableKind } from '../../domain/commands/command-kinds';
import type { LocalDb, SqlValue } from '../../store/local-db';
import { retryAsItWas } from '../../sync/outbox/queue/command-moves';
import { AUTO_DISCARDED_RULE, type CommandState } from '../../sync/outbox/queue/command-state';
import { discardFlaggedGesture } from '../../sync/send/discards/discard-flagged';
import type { FlaggedCommand } from '../../sync/send/discards/discard-scope';

export type OfficeAction = 'discard' | 'retry';

interface OfficeRequest {
  /** One for each time that somebody in the office asks for something. */
  requestId: string;
  issueId: string;
  action: OfficeAction;
}

interface Result {
  outcome: 'discarded' | 'retried' | 'already_discarded' | 'not_found' | 'refused';
  discardedAlong: number | null;
  keptInLane: number | null;
  tillDiscardedAt: string | null;
}

/** What this device did about a request, as it answers the office. */
export interface AppliedOfficeRequest extends OfficeRequest, Result {
  commandId: string | null;
}

interface Command extends FlaggedCommand {
  state: CommandState;
  updatedAt: string;
  /** Given up by the till itself. */
  toldAt: string | null;
}

/** Does what the office asks for, once: however often the cloud lists the request, the first outcome stands. */
export const applyOfficeRequest = (
  db: LocalDb,
  request: OfficeRequest,
  appliedAt: string,
): { applied: AppliedOfficeRequest; fresh: boolean } =>
  db.transaction(() => {
    const before = readApplied(db, 'request_id = ?', [request.requestId])[0];
    if (before) return { applied: before, fresh: false };
    const { requestId, issueId, action } = request;
    const command = commandOf(db, issueId);
    const result = carryOut(db, action, command);
    const applied = { requestId, issueId, action, commandId: command?.id ?? null, ...result };
    db.run(
      `INSERT INTO office_request (request_id, issue_id, action, command_id, outcome, discarded_along, kept_in_lane,
          till_discarded_at, applied_at) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      [
        requestId,
        issueId,
        action,
        applied.commandId,
        result.outcome,
        result.discardedAlong,
        result.keptInLane,
        result.tillDiscardedAt,
        appliedAt,
      ],
    );
    return { applied, fresh: true };
  });

const ended = (outcome: Result['outcome'], details: Partial<Result> = {}): Result => ({
  outcome,
  discardedAlong: null,
  keptInLane: null,
  tillDiscardedAt: null,
  ...details,
});

function carryOut(db: LocalDb, action: OfficeAction, command: Command | undefined): Result {
  switch (command?.state) {
    case 'pending':
    case 'sending':
    case 'parked':
      // Somebody at the till was quicker.
      return ended('retried');
    case 'discarded':
      return command.rule === AUTO_DISCARDED_RULE || command.toldAt !== null
        ? ended('already_discarded', { tillDiscardedAt: command.updatedAt })
        : ended('not_found');
    case 'flagged':
      return settle(db, action, command);
    default:
      return ended('not_found');
  }
}

function settle(db: LocalDb, action: OfficeAction, command: Command): Result {
  if (action === 'retry') {
    retryAsItWas(db, command.id);
    return ended('retried');
  }
  if (!isOfficeDiscardableKind(command.kind)) return ended('refused');
  const { along, kept } = discardFlaggedGesture(db, command);
  return ended('discarded', { discardedAlong: along, keptInLane: kept });
}

/** The command behind an issue. Other issues than those about commands and payments have none. */
const commandOf = (db: LocalDb, issueId: string): Command | undefined =>
  db.all<Command>(
    `SELECT id, kind, order_id AS orderId, state, rule, updated_at AS updatedAt, told_at AS toldAt FROM outbox_command WHERE id = (
      SELECT CASE source
          WHEN 'command' THEN source_key
          WHEN 'payment' THEN (SELECT refused_command_id FROM local_payment WHERE id = source_key)
        END
        FROM device_issue WHERE id = ?)`,
    [issueId],
  )[0];

const readApplied = (db: LocalDb, where: string, values?: readonly SqlValue[]): AppliedOfficeRequest[] =>
  db.all(
    `SELECT request_id AS requestId, issue_id AS issueId, action, command_id AS commandId, outcome,
        discarded_along AS discardedAlong, kept_in_lane AS keptInLane, till_discarded_at AS tillDiscardedAt
      FROM office_request WHERE ${where} ORDER BY applied_at, request_id`,
    values,
  );

export const unansweredOfficeRequests = (db: LocalDb): AppliedOfficeRequest[] => readApplied(db, 'answered_at IS NULL');

/** The office believes that these are on their way. */
export const retriesStuckAgain = (db: LocalDb): AppliedOfficeRequest[] =>
  readApplied(
    db,
    `outcome = 'retried' AND answered_at IS NOT NULL AND retry_failed_answered_at IS NULL
      AND command_id IN (SELECT id FROM outbox_command WHERE state = 'flagged')`,
  );

/** Whether the device has anything to say about the issue. A handheld and its mother till are asked the same things. */
export const knowsOfficeRequest = (db: LocalDb, { issueId, requestId }: OfficeRequest): boolean =>
  db.all(
    'SELECT 1 FROM device_issue WHERE id = ? UNION ALL SELECT 1 FROM office_request WHERE request_id = ? LIMIT 1',
    [issueId, requestId],
  ).length > 0;
