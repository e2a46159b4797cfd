import { newId } from '../../../platform/random/new-id';
import type { LocalDb, SqlValue } from '../../../store/local-db';
import { tillInstant } from '../../../store/till-time';
import { AUTO_DISCARDED_RULE, IN_WORK_OR_SCAN_LANE, MOTHER_PRINT_NOTICE_RULE, MOVABLE, QUEUED } from './command-state';

// Every move names in its own statement the states it may start from. Between a send and its answer other things
// happen: whatever has settled the command in the meantime stands, and the answer that comes late finds nothing to move.

const FRESH = `state = 'pending', attempts = 0, last_error = NULL, rule = NULL, interrupted_sends = NULL`;
const DISCARDED = `state = 'discarded', signer_token = NULL`;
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

/** For a cloud that doesn't know one member of the input yet: the next attempt goes without it. */
export function markRetryWithoutField(db: LocalDb, id: string, field: string, error: string): void {
  const set = `state = 'pending', attempts = attempts + 1, interrupted_sends = NULL, last_error = ?,
    variables = json_remove(variables, '$.' || ?)`;
  moveOne(db, 'markRetryWithoutField', id, QUEUED, set, [error, field]);
}

/** Begins anew without one member of the input: under its old id the cloud would answer what it has answered already. */
export function sendAnewWithoutField(db: LocalDb, id: string, field: string): void {
  const set = `${FRESH}, id = ?, variables = json_remove(variables, '$.' || ?)`;
  moveOne(db, 'sendAnewWithoutField', id, QUEUED, set, [newId(), field]);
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

export function retryFlagged(db: LocalDb, id: string): void {
  moveOne(db, 'retryFlagged', id, `('flagged')`, FRESH);
}

export function discardFlagged(db: LocalDb, id: string): void {
  moveOne(db, 'discardFlagged', id, `('flagged')`, DISCARDED);
}

export function autoDiscardFlagged(db: LocalDb, id: string, reason: string): void {
  const set = `${DISCARDED}, rule = '${AUTO_DISCARDED_RULE}', last_error = ?`;
  moveOne(db, 'autoDiscardFlagged', id, `('flagged')`, set, [reason]);
}

/** Says something else with a command that hasn't left yet. */
export function reviseUnsent(db: LocalDb, id: string, variables: object): void {
  moveOne(db, 'reviseUnsent', id, MOVABLE, `${FRESH}, variables = ?`, [JSON.stringify(variables)]);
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

export function resumeParked(db: LocalDb): number {
  return moveAll(db, `state = 'pending'`, `state = 'parked'`);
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
