import { newId } from '../../../platform/random/new-id';
import type { LocalDb, SqlValue } from '../../../store/local-db';
import { tillInstant } from '../../../store/till-time';
import { isForwardableKind, type CommandKind } from '../../../domain/commands/command-kinds';
import { whoIsAtWork } from './enqueue';
import { IS_FIELD_WORK, LEAVES_IN_ANY_NAME, SIGNED_OUT_RULE } from './lent-names';
import type { QueuedCommand } from './queued-command';
import {
  AUTO_DISCARDED_RULE,
  IN_WORK_OR_SCAN_LANE,
  MOTHER_PRINT_NOTICE_RULE,
  MOVABLE,
  OVERPAID_CLOSING_RULE,
  PAYMENT_KEPT_RULE,
  PERMISSION_MISSING_RULE,
  QUEUED,
  REST_GIVEN_BACK_RULE,
  RETRIES_EXHAUSTED_RULE,
} from './command-state';

// Every move names in its own statement the states it may start from. Between a send and its answer other things
// happen: whatever has settled the command in the meantime stands, and the answer that comes late finds nothing to move.

const FRESH = `state = 'pending', attempts = 0, last_error = NULL, rule = NULL, interrupted_sends = NULL`;
/**
 * Whoever sends it again does so in their own name, and stands in for a signature that is gone, or for somebody who may not
 * approve it any more. Field work stays with who did it.
 */
const ANEW = `${FRESH}, made_by_user_id = CASE WHEN ${IS_FIELD_WORK} THEN made_by_user_id ELSE ? END,
  signer_token = NULLIF(signer_token, ''),
  signer_user_id = CASE WHEN rule = '${PERMISSION_MISSING_RULE}' AND NOT ${IS_FIELD_WORK} THEN NULL ELSE signer_user_id END,
  actor_user_id = CASE WHEN signer_token = '' OR rule = '${PERMISSION_MISSING_RULE}' THEN NULL ELSE actor_user_id END`;
const DISCARDED = `state = 'discarded', signer_token = NULL`;
/** Refused just now, or left to a person before. */
const MENDABLE = `('pending', 'sending', 'flagged')`;
const FLAGGED = `state = 'flagged', last_error = ?, rule = ?,
  signer_token = CASE WHEN signer_token IS NOT NULL THEN '' END`;

export function markSending(db: LocalDb, id: string): void {
  moveOne(db, 'markSending', id, QUEUED, `state = 'sending'`);
}

export function markDone(db: LocalDb, id: string): void {
  moveOne(db, 'markDone', id, QUEUED, `state = 'done', signer_token = NULL`);
}

/** Done, but there is something to tell; without a rule it is what the mother till tells the person at the handheld. */
export function markDoneWithNotice(db: LocalDb, id: string, notice: string, rule = MOTHER_PRINT_NOTICE_RULE): void {
  const set = `state = 'done', signer_token = NULL, rule = ?, last_error = ?`;
  moveOne(db, 'markDoneWithNotice', id, QUEUED, set, [rule, notice]);
}

/** Answered, but not accepted: the attempt counts. */
export function markRetry(db: LocalDb, id: string, error: string): void {
  const set = `state = 'pending', attempts = attempts + 1, interrupted_sends = NULL, last_error = ?`;
  moveOne(db, 'markRetry', id, QUEUED, set, [error]);
}

/** The same, and what was queued in that lane before leaves first. */
export function retryBehind(db: LocalDb, id: string, lane: string, error: string): void {
  const set = `state = 'pending', attempts = attempts + 1, interrupted_sends = NULL, last_error = ?, waits_for_lane = ?`;
  moveOne(db, 'retryBehind', id, QUEUED, set, [error, lane]);
}

/** For a cloud that doesn't know one member of the input yet: the next attempt goes without it. */
export function markRetryWithoutField(db: LocalDb, id: string, field: string, error: string): void {
  const set = `state = 'pending', attempts = attempts + 1, interrupted_sends = NULL, last_error = ?,
    variables = json_remove(variables, '$.' || ?)`;
  moveOne(db, 'markRetryWithoutField', id, QUEUED, set, [error, field]);
}

/** Begins anew with other words: under its old id the cloud would answer what it has answered already. */
export function sendAnew(db: LocalDb, id: string, variables: object): void {
  moveOne(db, 'sendAnew', id, QUEUED, `${FRESH}, id = ?, variables = ?`, [newId(), JSON.stringify(variables)]);
}

/** Nobody judged the command, so the attempt doesn't count. */
export function markUnanswered(db: LocalDb, id: string, error: string): void {
  moveOne(db, 'markUnanswered', id, QUEUED, `state = 'pending', interrupted_sends = NULL, last_error = ?`, [error]);
}

/** For a send whose end nobody saw: the app was closed, or the device went dark. */
export function requeueInterruptedSend(db: LocalDb, id: string, error: string): void {
  const set = `state = 'pending', interrupted_sends = COALESCE(interrupted_sends, 0) + 1, last_error = ?`;
  moveOne(db, 'requeueInterruptedSend', id, `('sending')`, set, [error]);
}

/** Tells the next try that this one may have got somewhere. */
export function noteTried(db: LocalDb, id: string): void {
  moveOne(db, 'noteTried', id, QUEUED, `variables = json_set(variables, '$.wasTried', json('true'))`);
}

/** Leaves the command to a person. A signer's token doesn't wait with it: only the trace that there was one. */
export function flag(db: LocalDb, id: string, error: string, rule: string | null = null): void {
  moveOne(db, 'flag', id, QUEUED, FLAGGED, [error, rule]);
}

/** For a command that can be retried only anew: under its old id the cloud would answer what it has answered already. */
export function flagUnderNewId(db: LocalDb, id: string, error: string, rule: string): void {
  moveOne(db, 'flagUnderNewId', id, QUEUED, `${FLAGGED}, id = ?`, [error, rule, newId()]);
}

/** Sets the command aside, whole, until somebody who may send it signs in. */
export function park(db: LocalDb, id: string, error: string, rule: string | null = null): void {
  moveOne(db, 'park', id, QUEUED, `state = 'parked', last_error = ?, rule = COALESCE(?, rule)`, [error, rule]);
}

/** Somebody else was to tell the cloud of it, and won't. */
export function takeBackDone(db: LocalDb, id: string): void {
  moveOne(db, 'takeBackDone', id, `('done')`, `${FRESH}, forwarding_terminal_id = NULL`);
}

/** Whoever tells the cloud of it says that nobody else has to print it. */
export function notePrinted(db: LocalDb, id: string): void {
  moveOne(db, 'notePrinted', id, `('done')`, `variables = json_set(variables, '$.printedByTerminal', json('true'))`);
}

export function retryFlagged(db: LocalDb, id: string): void {
  moveOne(db, 'retryFlagged', id, `('flagged')`, ANEW, [whoIsAtWork()]);
}

/** Nobody at this till has asked for it, so nobody here lends it a name: it goes again in that of whoever did it. */
export function retryAsItWas(db: LocalDb, id: string): void {
  moveOne(db, 'retryAsItWas', id, `('flagged')`, FRESH);
}

export function discardFlagged(db: LocalDb, id: string): void {
  moveOne(db, 'discardFlagged', id, `('flagged')`, DISCARDED);
}

/** The same, and it stays among the issues until somebody has seen it. */
export function discardAndTell(db: LocalDb, id: string): void {
  moveOne(db, 'discardAndTell', id, `('flagged')`, `${DISCARDED}, told_at = ?`, [tillInstant(db)]);
}

/** Settles a question in a way that has a name. */
export function discardFlaggedAs(db: LocalDb, id: string, rule: string): void {
  moveOne(db, 'discardFlaggedAs', id, `('flagged')`, `${DISCARDED}, rule = ?`, [rule]);
}

/**
 * The guests have so much back of what they had paid too much. It isn't the house's, and doesn't belong on the bill that is
 * about to be closed, or was. The bill may go down once more before it is closed: then they get the rest of that too.
 */
export function noteGivenBack(db: LocalDb, orderId: string, cents: number): void {
  const which = `order_id = ? AND kind = 'closeOrder' AND (state = 'pending' OR rule = '${OVERPAID_CLOSING_RULE}')`;
  moveAll(
    db,
    `rule = '${REST_GIVEN_BACK_RULE}',
      facts = json_set(COALESCE(facts, '{}'), '$.givenBackCents', COALESCE(facts ->> '$.givenBackCents', 0) + ?)`,
    which,
    [cents],
    [orderId],
  );
}

/** The payment goes again, and what it is too much comes onto the bill. */
export function keepFlaggedPayment(db: LocalDb, id: string, variables: object): void {
  const set = `state = 'pending', attempts = 0, last_error = NULL, interrupted_sends = NULL, made_by_user_id = NULL,
    rule = '${PAYMENT_KEPT_RULE}', variables = ?`;
  moveOne(db, 'keepFlaggedPayment', id, `('flagged')`, set, [JSON.stringify(variables)]);
}

export function autoDiscardFlagged(db: LocalDb, id: string, reason: string): void {
  const set = `${DISCARDED}, rule = '${AUTO_DISCARDED_RULE}', last_error = ?`;
  moveOne(db, 'autoDiscardFlagged', id, `('flagged')`, set, [reason]);
}

/** Puts the command behind the dishes that follow it before the next payment. False when none follow. */
export function letNewDishesPass(db: LocalDb, command: QueuedCommand): boolean {
  const behind = pendingBehind(db, command);
  const money = behind.findIndex(({ kind }) => kind === 'recordPayment' || kind === 'closeOrder');
  const until = (money < 0 ? behind : behind.slice(0, money)).findLastIndex(({ kind }) => ADDS_DISH.has(kind));
  if (until < 0) return false;
  const passing = behind.slice(0, until + 1).map(({ seq }) => seq);
  rearrange(db, [...passing, command.seq]);
  return true;
}

const NAMES_GUESTS: ReadonlySet<string> = new Set(['setOrderCustomer', 'setOrderPickup', 'setOrderDelivery']);

/** Puts what only the cloud is told of the guests behind all that a mother till can do. False when that is nothing. */
export function letKitchenPass(db: LocalDb, command: QueuedCommand): boolean {
  if (!NAMES_GUESTS.has(command.kind)) return false;
  const behind = pendingBehind(db, command);
  const money = behind.findIndex(({ kind }) => !isForwardableKind(kind) && !NAMES_GUESTS.has(kind));
  const before = money < 0 ? behind : behind.slice(0, money);
  const passing = before.filter(({ kind }) => isForwardableKind(kind));
  if (passing.length === 0) return false;
  const staying = before.filter(({ kind }) => NAMES_GUESTS.has(kind));
  rearrange(
    db,
    [...passing, command, ...staying].map(({ seq }) => seq),
  );
  return true;
}

/** Puts the closing behind the money that was taken after it. False when there is none. */
export function letPaymentsPass(db: LocalDb, closing: QueuedCommand): boolean {
  const payments = pendingBehind(db, closing).filter(({ kind }) => kind === 'recordPayment');
  if (payments.length === 0) return false;
  rearrange(
    db,
    [...payments, closing].map(({ seq }) => seq),
  );
  return true;
}

/** Lets the command that was queued last leave right after this one. */
export function standRightBehind(db: LocalDb, command: QueuedCommand, lastId: string): void {
  const behind = pendingBehind(db, command);
  const last = behind.find(({ id }) => id === lastId)!;
  rearrange(
    db,
    [last, ...behind.filter((other) => other !== last)].map(({ seq }) => seq),
  );
}

const pendingBehind = (db: LocalDb, { seq, orderId }: QueuedCommand) =>
  db.all<{ seq: number; id: string; kind: string }>(
    `SELECT seq, id, kind FROM outbox_command WHERE order_id = ? AND seq > ? AND state = 'pending' ORDER BY seq`,
    [orderId, seq],
  );

/** Has these commands leave in this order. Together they keep their places in the queue, so whoever waits for them still does. */
function rearrange(db: LocalDb, seqs: readonly number[]): void {
  const places = seqs.toSorted((a, b) => a - b);
  const move = (from: number, to: number) => db.run('UPDATE outbox_command SET seq = ? WHERE seq = ?', [to, from]);
  db.transaction(() => {
    for (const seq of seqs) move(seq, -seq);
    for (const [index, seq] of seqs.entries()) move(-seq, places[index]!);
  });
}

const ADDS_DISH: ReadonlySet<string> = new Set(['addOrderItem', 'addFreeOrderItem']);

/** What is absent stays what it is. */
export interface CommandForm {
  id?: string;
  kind?: CommandKind;
  variables: object;
}

/** The cloud took no notice of the command, which goes again as something that it takes. It needs no approval any more. */
export function sendAs(db: LocalDb, { id, kind }: QueuedCommand, form: CommandForm, error: string): void {
  const set = `state = 'pending', interrupted_sends = NULL, rule = NULL, last_error = ?,
    attempts = CASE rule WHEN '${RETRIES_EXHAUSTED_RULE}' THEN 1 ELSE attempts + 1 END,
    signer_token = NULLIF(signer_token, ''), id = ?, kind = ?, variables = ?`;
  moveOne(db, 'sendAs', id, MENDABLE, set, [error, form.id ?? id, form.kind ?? kind, JSON.stringify(form.variables)]);
}

/** Gives the command up and leaves its trace among the issues, until somebody has seen it. */
export function giveUp(db: LocalDb, id: string, rule: string, error: string): void {
  moveOne(db, 'giveUp', id, MENDABLE, `${DISCARDED}, rule = ?, last_error = ?, told_at = ?`, [
    rule,
    error,
    tillInstant(db),
  ]);
}

/** Leaves the same trace of a command that goes again in another form, under another id. */
export function leaveTrace(db: LocalDb, command: QueuedCommand, rule: string, error: string): void {
  const { id, kind, orderId, variables, occurredAt } = command;
  const at = tillInstant(db);
  db.run(
    `INSERT INTO outbox_command (id, kind, order_id, variables, occurred_at, state, updated_at, rule, last_error, told_at)
      VALUES (?, ?, ?, ?, ?, 'discarded', ?, ?, ?, ?)`,
    [id, kind, orderId, variables, occurredAt, at, rule, error, at],
  );
}

/** Says something else with a command that hasn't left yet. */
export function reviseUnsent(db: LocalDb, id: string, variables: object): void {
  moveOne(db, 'reviseUnsent', id, MOVABLE, `${FRESH}, variables = ?`, [JSON.stringify(variables)]);
}

/** Goes on without what it waited for. */
export function leaveWithout(db: LocalDb, id: string, variables: object): void {
  moveOne(db, 'leaveWithout', id, `('pending')`, 'waits_for_lane = NULL, variables = ?', [JSON.stringify(variables)]);
}

/** Lets its lane go on, and stands in the one that it waited for. What came before it still does. */
export function standBehindAwaited(db: LocalDb, id: string): void {
  moveOne(db, 'standBehindAwaited', id, `('pending')`, 'order_id = waits_for_lane, waits_for_lane = order_id');
}

/** Waits for nothing any more, and leaves with the others of this lane. */
export function standInLane(db: LocalDb, id: string, lane: string): void {
  moveOne(db, 'standInLane', id, `('pending')`, 'order_id = ?, waits_for_lane = NULL', [lane]);
}

/** Discards the lane's commands of these kinds that are not on their way, but for the one that brings them down. */
export function discardLaneWith(
  db: LocalDb,
  exceptId: string,
  lane: string,
  kinds: ReadonlySet<string>,
  reason: string,
): number {
  if (kinds.size === 0) return 0;
  const which = `state IN ${MOVABLE} AND order_id = ? AND id <> ? AND kind IN (SELECT value FROM json_each(?))`;
  return moveAll(db, `${DISCARDED}, last_error = ?`, which, [reason], [lane, exceptId, JSON.stringify([...kinds])]);
}

export function discardCommandsWith(db: LocalDb, ids: readonly string[], reason: string): number {
  if (ids.length === 0) return 0;
  const which = `id IN (SELECT value FROM json_each(?)) AND state IN ${MOVABLE}`;
  return moveAll(db, `${DISCARDED}, last_error = ?`, which, [reason], [JSON.stringify(ids)]);
}

/** Somebody else is at work now, who may have the right that the others lacked, or have come back to what is theirs. */
export function resumeParked(db: LocalDb): number {
  const lacksRight = `state = 'flagged' AND rule = '${PERMISSION_MISSING_RULE}'`;
  const lent = moveAll(db, ANEW, `${lacksRight} AND ${LEAVES_IN_ANY_NAME}`, [whoIsAtWork()]);
  // Its person had no session left, say, and has signed in again.
  const isTheirs = `(${IS_FIELD_WORK} OR COALESCE(signer_user_id, made_by_user_id) = ?)`;
  const own = moveAll(db, FRESH, `${lacksRight} AND ${isTheirs}`, [], [whoIsAtWork()]);
  // What was last heard of these stays with them: the cloud may have got them before.
  const waiting = `state = 'parked' OR state = 'flagged' AND rule = '${SIGNED_OUT_RULE}'`;
  return lent + own + moveAll(db, `state = 'pending'`, waiting);
}

/** What these people were refused for want of a right: they may have it now. */
export function resumeInNameOf(db: LocalDb, userIds: readonly string[]): number {
  if (userIds.length === 0) return 0;
  const which = `state = 'flagged' AND rule = '${PERMISSION_MISSING_RULE}'
    AND COALESCE(signer_user_id, made_by_user_id) IN (SELECT value FROM json_each(?))`;
  return moveAll(db, FRESH, which, [], [JSON.stringify(userIds)]);
}

/** Field work that waited for the technician to close what was overdue. */
export function resumeParkedWork(db: LocalDb): number {
  return moveAll(db, `state = 'pending'`, `state = 'parked' AND ${IN_WORK_OR_SCAN_LANE}`);
}

export function resumeParkedLanes(db: LocalDb, lanes: readonly string[]): number {
  const which = `state = 'parked' AND order_id IN (SELECT value FROM json_each(?))`;
  return moveAll(db, `state = 'pending'`, which, [], [JSON.stringify(lanes)]);
}

function moveOne(
  db: LocalDb,
  operation: string,
  id: string,
  from: string,
  set: string,
  values: readonly SqlValue[] = [],
): void {
  if (moveAll(db, set, `id = ? AND state IN ${from}`, values, [id]) === 0) {
    throw new Error(`${operation}: no queued command with id ${id} in the outbox (absent, or already done/flagged)`);
  }
}

function moveAll(
  db: LocalDb,
  set: string,
  which: string,
  values: readonly SqlValue[] = [],
  whichValues: readonly SqlValue[] = [],
): number {
  const sql = `UPDATE outbox_command SET ${set}, updated_at = ? WHERE ${which}`;
  return db.run(sql, [...values, tillInstant(db), ...whichValues]);
}
