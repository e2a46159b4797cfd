import type { CommandKind } from '../../../domain/commands/command-kinds';
import { isRecord, parseJson } from '../../../domain/json';
import type { JsonObject } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { discardCommandsWith, markUnanswered, reviseUnsent } from '../../../sync/outbox/queue/command-moves';
import { SEND_INTERRUPTED_RULE, UNSETTLED } from '../../../sync/outbox/queue/command-state';
import type { QueuedCommand } from '../../../sync/outbox/queue/queued-command';
import type { CommandState } from '../../../sync/outbox/queue/command-state';
import { AUTHORIZATION_INVALID_RULE } from '../../../sync/send/signer-gate';
import type { SegmentChange } from './copy/segments';

// The cloud knows hours recorded offline only once it has taken the command that adds them. What is corrected before then
// goes into that command: sent on its own, the correction would speak of hours that nobody knows.

const KINDS: readonly CommandKind[] = ['addWorkSegment', 'updateWorkSegment', 'deleteWorkSegment'];

/** A command about somebody's hours that isn't settled. All that is done with them here runs in the caller's transaction. */
interface SegmentCommand {
  id: string;
  kind: string;
  state: CommandState;
  variables: JsonObject;
  lastError: string | null;
  rule: string | null;
}

/** The hours that a command speaks of; null for any other command. */
export function segmentIdOf(kind: string, variables: unknown): string | null {
  if (!KINDS.includes(kind as CommandKind) || !isRecord(variables)) return null;
  const holder = kind === 'deleteWorkSegment' ? variables : variables.input;
  return isRecord(holder) && typeof holder.id === 'string' ? holder.id : null;
}

function segmentCommands(db: LocalDb, lane: string, segmentId: string): SegmentCommand[] {
  const rows = db.all<Omit<SegmentCommand, 'variables'> & { variables: string }>(
    `SELECT id, kind, state, variables, last_error AS lastError, rule FROM outbox_command
      WHERE order_id = ? AND state IN ${UNSETTLED} AND kind IN (SELECT value FROM json_each(?)) ORDER BY seq`,
    [lane, JSON.stringify(KINDS)],
  );
  return rows
    .map((row) => ({ ...row, variables: parseJson(row.variables) as JsonObject }))
    .filter(({ kind, variables }) => segmentIdOf(kind, variables) === segmentId);
}

const isMovable = ({ state }: SegmentCommand) => state === 'pending' || state === 'flagged';

/** The cloud does a command once: what changes in one that it has already done would be lost without a word. */
function mayHaveArrived({ state, lastError, rule }: SegmentCommand): boolean {
  return state === 'pending'
    ? lastError !== null
    : rule === SEND_INTERRUPTED_RULE || rule === AUTHORIZATION_INVALID_RULE;
}

/** Ends the last error of refused hours of which an earlier send was never answered. */
export const MAY_STILL_ARRIVE = '(an earlier send may still arrive)';

/**
 * Puts the corrections into the command that adds the hours. Answers "as well" when they have to follow it all the same,
 * and null when they have to go on their own.
 */
export function foldIntoUnsentAdd(
  db: LocalDb,
  workId: string,
  segmentId: string,
  change: SegmentChange,
): 'whole' | 'as well' | null {
  const commands = segmentCommands(db, workLaneOf(workId), segmentId);
  const add = commands.find(({ kind }) => kind === 'addWorkSegment');
  if (!add || !isMovable(add) || mayHaveArrived(add)) return null;
  const corrections = commands
    .slice(commands.indexOf(add))
    .filter((command) => command.kind === 'updateWorkSegment' && isMovable(command));
  const sent = isRecord(add.variables.input) ? add.variables.input : {};
  const input = [...corrections.map(({ variables }) => variables.input as JsonObject), change].reduce<JsonObject>(
    corrected,
    sent,
  );
  const mayStillArrive = add.lastError?.endsWith(MAY_STILL_ARRIVE) ?? false;
  // Refused with all of its corrections, which are still behind it.
  if (mayStillArrive && JSON.stringify(input) === JSON.stringify(sent)) return null;
  reviseUnsent(db, add.id, { ...add.variables, input });
  if (mayStillArrive) {
    // The cloud may take the hours as they were first sent, and then reads nothing new in this command.
    markUnanswered(db, add.id, MAY_STILL_ARRIVE);
    return 'as well';
  }
  discardCommandsWith(
    db,
    corrections.map(({ id }) => id),
    `folded into ${add.id}: the server never had segment ${segmentId}`,
  );
  return 'whole';
}

function corrected(input: JsonObject, change: SegmentChange | JsonObject): JsonObject {
  const entries = Object.entries({ ...input, ...change, id: input.id });
  return Object.fromEntries(entries.filter(([, value]) => value !== null));
}

/** For hours that the cloud has just refused, when the technician has corrected them meanwhile. */
export const foldIntoRefusedAdd = (db: LocalDb, workId: string, segmentId: string): boolean =>
  segmentCommands(db, workLaneOf(workId), segmentId).some(
    ({ kind, state }) => kind === 'updateWorkSegment' && state === 'pending',
  ) && foldIntoUnsentAdd(db, workId, segmentId, {}) !== null;

/** What refused corrections of the hours have changed, for the next one to say too: they are settled with it. */
export function takeRefusedCorrections(db: LocalDb, workId: string, segmentId: string): SegmentChange {
  const refused = segmentCommands(db, workLaneOf(workId), segmentId).filter(
    ({ kind, state }) => kind === 'updateWorkSegment' && state === 'flagged',
  );
  discardCommandsWith(
    db,
    refused.map(({ id }) => id),
    `corrected anew: segment ${segmentId}`,
  );
  const { id: _, ...changes } = Object.assign({}, ...refused.map(({ variables }) => variables.input)) as JsonObject;
  return changes as SegmentChange;
}

/** A refused correction after which the hours were corrected once more leaves with that one. */
export function foldIntoNextCorrection(db: LocalDb, { id, orderId, variables }: QueuedCommand): void {
  const refused = parseJson(variables) as { input: JsonObject };
  const next = segmentCommands(db, orderId!, refused.input.id as string).find(
    (command) => command.kind === 'updateWorkSegment' && command.state === 'pending',
  );
  if (!next) return;
  reviseUnsent(db, next.id, {
    ...next.variables,
    input: { ...refused.input, ...(next.variables.input as JsonObject) },
  });
  discardCommandsWith(db, [id], `folded into ${next.id}`);
}

/** For hours that the cloud has refused, when the technician has taken them back meanwhile. */
export function withdrawRefusedAdd(db: LocalDb, workId: string, segmentId: string): boolean {
  const commands = segmentCommands(db, workLaneOf(workId), segmentId);
  if (!commands.some(({ kind }) => kind === 'deleteWorkSegment')) return false;
  if (!commands.some(({ kind, state }) => kind === 'addWorkSegment' && state === 'flagged')) return false;
  const refused = commands.filter((command) => command.kind !== 'deleteWorkSegment' && isMovable(command));
  discardCommandsWith(
    db,
    refused.map(({ id }) => id),
    `taken back: the server never had segment ${segmentId}`,
  );
  return true;
}

/** What makes no sense any more once the hours are given up. */
export const dependentsOfAdd = (db: LocalDb, lane: string, segmentId: string): SegmentCommand[] =>
  segmentCommands(db, lane, segmentId).filter((command) => command.kind !== 'addWorkSegment' && isMovable(command));
