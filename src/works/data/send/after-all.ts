import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import { isOpenWork, type FieldWork } from '../../../domain/works/field-work';
import { allowedTransitions } from '../../../domain/works/work-status';
import type { LocalDb } from '../../../store/local-db';
import { tillNow } from '../../../store/till-time';
import { mediaLaneOf, workLaneOf } from '../../../sync/outbox/lanes';
import { retryFlagged } from '../../../sync/outbox/queue/command-moves';
import { pendingKinds } from '../../../sync/outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../sync/outbox/queue/queued-command';
import { WHOLE_WORK_RULES, type FieldWorkRule } from '../../../sync/refusals/work-rules';
import { WORK_MEDIA_MISSING_RULE } from '../media/send-work-media';
import { localCloseMissing } from '../rules/local-close-missing';
import { readFieldWork } from '../store/field-works';
import { keepWorkCustomers } from '../store/work-customers';
import { worksOf } from '../store/works-of';
import { WORK_CLOSE_INCOMPLETE_RULE } from './work-rule-of';

// What was refused for want of something leaves by itself once that has arrived: nobody comes back to press a button.

const REFUSED_CLOSE = `order_id = ? AND kind = 'changeWorkStatus' AND rule = '${WORK_CLOSE_INCOMPLETE_RULE}'`;

/** "Fatto", when something was missing on the work and nothing else is on its way. */
export function closeAfterAll(db: LocalDb, lane: string | null): number {
  if (lane === null || pendingKinds(db, lane).length > 0) return 0;
  return retryAll(db, REFUSED_CLOSE, lane);
}

/** How long a refused "Fatto" waits, when the phone has never seen anything missing, before the cloud is asked once more. */
const CLOSE_AGAIN_AFTER_MS = 600_000;

/**
 * Whether a refused "Fatto" may go again: the office or a colleague has put there something that was missing. It may have
 * been away for a moment only, between two looks of the phone.
 */
export function mayCloseNow(db: LocalDb, work: FieldWork): boolean {
  const before = readFieldWork(db, work.id);
  const missing = localCloseMissing(work).length;
  if (before !== null && missing < localCloseMissing(before).length) return true;
  return missing === 0 && wasRefusedBefore(db, work.id, tillNow(db) - CLOSE_AGAIN_AFTER_MS);
}

const wasRefusedBefore = (db: LocalDb, workId: string, ms: number): boolean =>
  db.all(`SELECT 1 FROM outbox_command WHERE state = 'flagged' AND ${REFUSED_CLOSE} AND updated_at < ?`, [
    workLaneOf(workId),
    new Date(ms).toISOString(),
  ]).length > 0;

/** What the cloud says of the customers: one may have been all that was missing. Answers how much goes on its way. */
export const takeWorkCustomers = (db: LocalDb, locationId: string, customers: readonly WorkCustomerItem[]): number =>
  db.transaction(() =>
    keepWorkCustomers(db, locationId, customers).reduce((sum, id) => sum + closeAfterAll(db, workLaneOf(id)), 0),
  );

/** What the cloud wouldn't take of a work that was somebody else's, or over, once the office has given it back, or opened it. */
export function sendAfterReturn(db: LocalDb, work: FieldWork): number {
  const rules: FieldWorkRule[] = [...WHOLE_WORK_RULES, 'work_line_not_mine'];
  if (isOpenWork(work)) rules.push('work_checklist_closed');
  const lane = workLaneOf(work.id);
  const which = 'order_id = ? AND rule IN (SELECT value FROM json_each(?))';
  // On a shared phone it may have come back to one of them only.
  const returned = refusedWhich(db, which, lane, JSON.stringify(rules)).filter(
    ({ userId }) => worksOf(db, { locationId: work.locationId, userId }, [work]).length > 0,
  );
  return retry(db, returned) + (allowedTransitions(work.status).includes('done') ? closeOncePlanned(db, lane) : 0);
}

/** "Fatto", of a work that had lost its date meanwhile. */
const closeOncePlanned = (db: LocalDb, lane: string): number =>
  retryAll(
    db,
    `order_id = ? AND kind = 'changeWorkStatus' AND rule = 'invalid_status_transition' AND json_valid(variables)
      AND variables ->> '$.input.status' = 'done'`,
    lane,
  );

/**
 * Answers to questions that are there again: whoever corrects a quantity takes the service away for a moment, and its
 * checklist with it.
 */
export function answerAskedAgain(db: LocalDb, { id, checklists }: FieldWork): number {
  const asked = checklists.flatMap(({ checklist }) => checklist.fields).map(({ fieldId }) => fieldId);
  return retryAll(
    db,
    `order_id = ? AND rule = 'checklist_field_not_found' AND json_valid(variables) AND NOT EXISTS (
      SELECT 1 FROM json_each(variables, '$.input.answers') AS answer
        WHERE answer.value ->> '$.fieldId' NOT IN (SELECT value FROM json_each(?)))`,
    workLaneOf(id),
    JSON.stringify(asked),
  );
}

/** The answers that had nothing to say without the photo that was just uploaded. */
export function answerAfterAll(db: LocalDb, { orderId }: QueuedCommand): void {
  const mediaId = orderId!.slice(mediaLaneOf('').length);
  retryAll(db, `rule = '${WORK_MEDIA_MISSING_RULE}' AND instr(variables, ?) > 0`, JSON.stringify({ $media: mediaId }));
}

const retryAll = (db: LocalDb, which: string, ...about: string[]): number =>
  retry(db, refusedWhich(db, which, ...about));

interface RefusedCommand {
  id: string;
  userId: string | null;
}

const refusedWhich = (db: LocalDb, which: string, ...about: string[]): RefusedCommand[] =>
  db.all(`SELECT id, signer_user_id AS userId FROM outbox_command WHERE state = 'flagged' AND ${which}`, about);

function retry(db: LocalDb, commands: readonly RefusedCommand[]): number {
  for (const { id } of commands) retryFlagged(db, id);
  return commands.length;
}
