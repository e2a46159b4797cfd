import type { LocalDb, SqlValue } from '../../../store/local-db';
import {
  IN_WORK_OR_SCAN_LANE,
  MOVABLE,
  OVERPAID_CLOSING_RULE,
  PERMISSION_MISSING_RULE,
  QUEUED,
  UNSETTLED,
} from './command-state';
import { QUEUED_COMMAND_COLUMNS, withOpenToken, type QueuedCommand } from './queued-command';

const NOT_WORK = `(order_id IS NULL OR NOT ${IN_WORK_OR_SCAN_LANE})`;

/** How many commands are on their way. */
export const pendingCount = (db: LocalDb): number => count(db, `state IN ${QUEUED}`);

/** How many are lost if the till's data are wiped now. */
export const unsentCount = (db: LocalDb): number => count(db, `state IN ${UNSETTLED}`);

export const unconfirmedCountOfKind = (db: LocalDb, kind: string): number =>
  count(db, `state IN ${UNSETTLED} AND kind = ?`, [kind]);

export const flaggedCount = (db: LocalDb): number => count(db, `state = 'flagged'`);

/** Field work waits for something else than the fiscal reports do, and is counted by its own screens. */
export const parkedCount = (db: LocalDb): number => count(db, `state = 'parked' AND ${NOT_WORK}`);

export const parkedCommands = (db: LocalDb): QueuedCommand[] => commands(db, `state = 'parked' AND ${NOT_WORK}`);

/** The command as it stands now: whoever has awaited something since reading it may hold an older one. */
export const readCommand = (db: LocalDb, id: string): QueuedCommand | undefined => commands(db, 'id = ?', [id])[0];

/** What the command was told last, or a person said of it. */
export const ruleOfCommand = (db: LocalDb, id: string): string | null =>
  db.all<{ rule: string | null }>('SELECT rule FROM outbox_command WHERE id = ?', [id])[0]?.rule ?? null;

export const queuedInLane = (db: LocalDb, lane: string): QueuedCommand[] =>
  commands(db, `order_id = ? AND state IN ${QUEUED}`, [lane]);

/** In the order in which they were given. */
export const doneInLane = (db: LocalDb, lane: string): QueuedCommand[] =>
  commands(db, `order_id = ? AND state = 'done'`, [lane]);

/** What went to the kitchen since then by way of the cloud, which has the location's hub print it. */
export const sentByInternet = (db: LocalDb, since: string): QueuedCommand[] =>
  commands(
    db,
    `state = 'done' AND updated_at >= ? AND kind IN ('submitOrder', 'sendOrderCourse') AND forwarding_terminal_id IS NULL
      AND rule IS NULL AND COALESCE(variables ->> '$.printedByTerminal', 0) = 0
      AND COALESCE(variables ->> '$.printMode', '') <> 'noprint'`,
    [since],
  );

/** What the cloud wouldn't have, and what was given up with it. */
export const refusedCommands = (db: LocalDb, lane: string): QueuedCommand[] =>
  commands(db, `order_id = ? AND state IN ('flagged', 'discarded')`, [lane]);

/** What can't leave before that lane. */
export const waitingFor = (db: LocalDb, lane: string): QueuedCommand[] =>
  commands(db, `state = 'pending' AND waits_for_lane = ?`, [lane]);

export const hasUnsettledCommands = (db: LocalDb, lane: string): boolean =>
  exists(db, `order_id = ? AND state IN ${UNSETTLED}`, [lane]);

/** Whether something that was done on this device is on its way to the cloud. */
export const hasOwnQueuedCommands = (db: LocalDb, lane: string): boolean =>
  exists(db, `order_id = ? AND state IN ${QUEUED} AND forwarding_terminal_id IS NULL`, [lane]);

export const hasFlaggedCommands = (db: LocalDb, lane: string): boolean =>
  exists(db, `order_id = ? AND state = 'flagged'`, [lane]);

/** Whether the cloud refused something to somebody who may not do it. */
export const isWaitingForRight = (db: LocalDb): boolean =>
  exists(db, `state = 'flagged' AND rule = '${PERMISSION_MISSING_RULE}'`, []);

/** Whether the cloud accepted a command of the lane at that instant or later. */
export const hasConfirmedSince = (db: LocalDb, lane: string, from: string): boolean =>
  // The plus keeps SQLite from walking through all lanes by time, where one lane is a few rows.
  exists(db, `order_id = ? AND state = 'done' AND +updated_at >= ?`, [lane, from]);

/** Whether the cloud is about to hear that an order begins at the table. */
export const isOpeningTable = (db: LocalDb, tableId: string): boolean =>
  exists(
    db,
    `kind = 'createOrder' AND state IN ${QUEUED}
      AND CASE WHEN json_valid(variables) THEN json_extract(variables, '$.tableId') END = ?`,
    [tableId],
  );

/**
 * The orders that were closed with more on them than they came to, and whose guests have yet to get the rest back, with what
 * they had back before.
 */
export const ordersToGiveBackOn = (db: LocalDb): { orderId: string; givenBackCents: number }[] =>
  db.all(
    `SELECT order_id AS orderId, COALESCE(facts ->> '$.givenBackCents', 0) AS givenBackCents FROM outbox_command
      WHERE rule = '${OVERPAID_CLOSING_RULE}' ORDER BY seq`,
  );

/** What the guests had back when somebody here closed their bill. */
export const givenBackCentsAt = (db: LocalDb, closingId: string): number =>
  db.all<{ cents: number }>(
    `SELECT COALESCE(facts ->> '$.givenBackCents', 0) AS cents FROM outbox_command WHERE id = ?`,
    [closingId],
  )[0]?.cents ?? 0;

/** Whether commands that can leave do so in the name of an account, which made or approved them. A flagged one can't. */
export const hasSignedCommandsIn = (db: LocalDb, userId: string): boolean =>
  exists(db, `? IN (signer_user_id, made_by_user_id) AND state IN ('pending', 'sending', 'parked')`, [userId]);

export interface FlaggedCommand {
  id: string;
  kind: string;
  orderId: string;
  variables: string;
  /** When the gesture was done; the refusal came later. */
  occurredAt: string;
  updatedAt: string;
  lastError: string | null;
  rule: string | null;
  /** Whose gesture it was; null once somebody else has sent it in their own name. */
  madeByUserId: string | null;
  /** Who made it on a handheld of this till. */
  actorUserId: string | null;
}

export const flaggedCommands = (db: LocalDb): FlaggedCommand[] => forPeople(db, `state = 'flagged'`);

const forPeople = (db: LocalDb, which: string, values?: readonly SqlValue[]): FlaggedCommand[] =>
  db.all(
    `SELECT id, kind, order_id AS orderId, variables, occurred_at AS occurredAt, updated_at AS updatedAt,
        last_error AS lastError, rule, made_by_user_id AS madeByUserId,
        actor_user_id AS actorUserId FROM outbox_command
      WHERE ${which} AND order_id IS NOT NULL ORDER BY seq`,
    values,
  );

/** All that was ever done here to one line of an order. */
export const commandsAboutLine = (db: LocalDb, lane: string, lineId: string): QueuedCommand[] =>
  commands(db, 'order_id = ? AND instr(variables, ?)', [lane, JSON.stringify(lineId)]);

/** The kinds on their way in a lane, in the order in which they come up. */
export const pendingKinds = (db: LocalDb, lane: string): string[] => kindsIn(db, lane, QUEUED);

export const notDoneKindsInLane = (db: LocalDb, lane: string): string[] => kindsIn(db, lane, UNSETTLED);

export interface LaneCompanions {
  /** How many `discardLaneWith` would take along. */
  along: number;
  kept: number;
}

export function laneCompanions(
  db: LocalDb,
  exceptId: string,
  lane: string,
  kinds: ReadonlySet<string>,
): LaneCompanions {
  const companions = { along: 0, kept: 0 };
  for (const { kind, total, movable } of laneCompanionKinds(db, exceptId, lane)) {
    const along = kinds.has(kind) ? movable : 0;
    companions.along += along;
    companions.kept += total - along;
  }
  return companions;
}

export interface CompanionKind {
  kind: string;
  total: number;
  /** How many of them no call can be under way for. */
  movable: number;
}

export function laneCompanionKinds(db: LocalDb, exceptId: string, lane: string): CompanionKind[] {
  return db.all(
    `SELECT kind, COUNT(*) AS total, SUM(state IN ${MOVABLE}) AS movable FROM outbox_command
      WHERE order_id = ? AND state IN ${UNSETTLED} AND id <> ? GROUP BY kind ORDER BY kind`,
    [lane, exceptId],
  );
}

export interface SettledOrder {
  orderId: string;
  /** Something done here will never reach the cloud, so the local copy can no longer be trusted. */
  discarded: boolean;
}

export function ordersSettledSince(db: LocalDb, since: string): SettledOrder[] {
  const orders = db.all<{ orderId: string; discarded: number }>(
    `SELECT order_id AS orderId, MAX(state = 'discarded') AS discarded FROM outbox_command
      WHERE state IN ('done', 'discarded') AND updated_at >= ? AND order_id IN (SELECT id FROM work_order)
      GROUP BY order_id ORDER BY order_id`,
    [since],
  );
  return orders.map(({ orderId, discarded }) => ({ orderId, discarded: discarded === 1 }));
}

function count(db: LocalDb, which: string, values?: readonly SqlValue[]): number {
  return db.all<{ n: number }>(`SELECT COUNT(*) AS n FROM outbox_command WHERE ${which}`, values)[0]!.n;
}

function exists(db: LocalDb, which: string, values: readonly SqlValue[]): boolean {
  return db.all(`SELECT 1 FROM outbox_command WHERE ${which} LIMIT 1`, values).length > 0;
}

function commands(db: LocalDb, which: string, values?: readonly SqlValue[]): QueuedCommand[] {
  const sql = `SELECT ${QUEUED_COMMAND_COLUMNS} FROM outbox_command AS command WHERE ${which} ORDER BY seq`;
  return db.all<QueuedCommand>(sql, values).map(withOpenToken);
}

function kindsIn(db: LocalDb, lane: string, states: string): string[] {
  const sql = `SELECT kind FROM outbox_command WHERE order_id = ? AND state IN ${states} GROUP BY kind ORDER BY MIN(seq)`;
  return db.all<{ kind: string }>(sql, [lane]).map(({ kind }) => kind);
}
