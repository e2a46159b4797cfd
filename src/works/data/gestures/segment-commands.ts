import type { CommandKind } from '../../../domain/commands/command-kinds';
import { isRecord, parseJson, type JsonObject } from '../../../domain/json';
import type { FieldSegment } from '../../../domain/works/field-work';
import type { LocalDb } from '../../../store/local-db';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { discardCommandsWith, reviseUnsent } from '../../../sync/outbox/queue/command-moves';
import { SEND_INTERRUPTED_RULE, UNSETTLED, type CommandState } from '../../../sync/outbox/queue/command-state';
import { SIGNED_OUT_RULE } from '../../../sync/outbox/queue/lent-names';
import type { QueuedCommand } from '../../../sync/outbox/queue/queued-command';
import { AUTHORIZATION_INVALID_RULE } from '../../../sync/send/signer-gate';
import type { SegmentChange } from './copy/segments';

// The cloud knows hours recorded offline only once it has taken the command that adds them. What is corrected before then
// goes into that command: sent on its own, the correction would speak of hours that nobody knows.

/** The office has corrected hours since the technician saw them, who has corrected them too. */
export const HOURS_CORRECTED_RULE = 'work_hours_corrected_elsewhere';

/** The office has written hours of the technician's on the same work, who has told others without knowing of them. */
export const HOURS_BESIDE_RULE = 'work_hours_beside_others';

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

const ARRIVED_PERHAPS: readonly (string | null)[] = [
  SEND_INTERRUPTED_RULE,
  AUTHORIZATION_INVALID_RULE,
  SIGNED_OUT_RULE,
];

/** The cloud does a command once: what changes in one that it has already done would be lost without a word. */
function mayHaveArrived({ state, lastError, rule }: SegmentCommand): boolean {
  return state === 'pending' ? lastError !== null : ARRIVED_PERHAPS.includes(rule);
}

/** Puts the corrections into the command that adds the hours. False when they have to go on their own. */
export function foldIntoUnsentAdd(db: LocalDb, workId: string, segmentId: string, change: SegmentChange): boolean {
  const commands = segmentCommands(db, workLaneOf(workId), segmentId);
  const add = commands.find(({ kind }) => kind === 'addWorkSegment');
  if (!add || !isMovable(add) || mayHaveArrived(add)) return false;
  const corrections = commands
    .slice(commands.indexOf(add))
    .filter((command) => command.kind === 'updateWorkSegment' && isMovable(command));
  const sent = isRecord(add.variables.input) ? add.variables.input : {};
  const input = [...corrections.map(({ variables }) => variables.input as JsonObject), change].reduce<JsonObject>(
    corrected,
    sent,
  );
  const { refused = [], ...said } = add.variables as { refused?: JsonObject[] };
  // An earlier send or its double may still arrive, and by then it may be taken. Whoever sends these then puts them right.
  const forms = add.state === 'flagged' ? [...refused, sent] : refused;
  reviseUnsent(db, add.id, { ...said, ...(forms.length > 0 && { refused: forms }), input });
  discardCommandsWith(
    db,
    corrections.map(({ id }) => id),
    `folded into ${add.id}: the server never had segment ${segmentId}`,
  );
  return true;
}

function corrected(input: JsonObject, change: SegmentChange | JsonObject): JsonObject {
  const entries = Object.entries({ ...input, ...change, id: input.id });
  return Object.fromEntries(entries.filter(([, value]) => value !== null));
}

/** For hours that the cloud has just refused, when the technician has corrected them meanwhile. */
export const foldIntoRefusedAdd = (db: LocalDb, workId: string, segmentId: string): boolean =>
  segmentCommands(db, workLaneOf(workId), segmentId).some(
    ({ kind, state }) => kind === 'updateWorkSegment' && state === 'pending',
  ) && foldIntoUnsentAdd(db, workId, segmentId, {});

/** What was known of hours when somebody corrected them. */
export type KnownHours = Pick<FieldSegment, 'endAt' | 'startAt' | 'workProductId'>;

interface RefusedCorrections {
  /** The hours as the cloud still has them; absent when nothing was refused, or when the office has corrected them too. */
  before?: KnownHours;
  change: SegmentChange;
}

/** What refused corrections of the hours have changed, for the next one to say too: they are settled with it. */
export function takeRefusedCorrections(db: LocalDb, workId: string, segmentId: string): RefusedCorrections {
  const refused = segmentCommands(db, workLaneOf(workId), segmentId).filter(
    ({ kind, state }) => kind === 'updateWorkSegment' && state === 'flagged',
  );
  discardCommandsWith(
    db,
    refused.map(({ id }) => id),
    `corrected anew: segment ${segmentId}`,
  );
  const { id: _, ...changes } = Object.assign({}, ...refused.map(({ variables }) => variables.input)) as JsonObject;
  const [first] = refused;
  const before = first?.rule === HOURS_CORRECTED_RULE ? undefined : (first?.variables.before as KnownHours | undefined);
  return { before, change: changes as SegmentChange };
}

/** A refused correction after which the hours were corrected once more, or deleted, leaves with that. */
export function foldIntoNextCorrection(db: LocalDb, { id, orderId, variables }: QueuedCommand): void {
  const refused = parseJson(variables) as { before?: KnownHours; input: JsonObject };
  const next = segmentCommands(db, orderId!, refused.input.id as string).find(
    ({ kind, state }) => kind !== 'addWorkSegment' && state === 'pending',
  );
  if (!next) return;
  const { variables: said } = next;
  const input = isRecord(said.input) && { input: { ...refused.input, ...said.input } };
  reviseUnsent(db, next.id, { ...said, before: refused.before, ...input });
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
