import { isRecord, parseJson } from '../../../domain/json';
import type { FieldWork } from '../../../domain/works/field-work';
import type { LocalDb } from '../../../store/local-db';
import { MEDIA_LANE_PREFIX, isMediaLane, workIdOfLane, workLaneOf } from '../../../sync/outbox/lanes';
import { whoIsAtWork } from '../../../sync/outbox/queue/enqueue';
import { queuedInLane } from '../../../sync/outbox/queue/outbox-queries';
import type { QueuedCommand } from '../../../sync/outbox/queue/queued-command';
import { isGivenUp, WHOLE_WORK_RULES } from '../../../sync/refusals/work-rules';
import { dependentsOfAdd } from '../gestures/segment-commands';
import { BOTH_LINES } from '../send/telling/tell-quantity';
import { readFieldMedia } from '../store/field-media';
import { readFieldWork } from '../store/field-works';
import { colleagueName, issueText } from './issue-text';
import { lossOf } from './losses';
import { stuckWorkCommands, type StuckCommand } from './stuck-commands';
import { stuckSegmentOf, type StuckSegment } from './stuck-segment';

/** A gesture on a work that the cloud refused, or that waits until the technician is no longer blocked. */
export interface WorkQueueIssue {
  /** That of its command. */
  id: string;
  /** Null for a census, which belongs to no work. */
  workId: string | null;
  workTitle: string;
  /** Whose gesture it is; null for that of whoever is at work. */
  colleague: string | null;
  kind: string;
  rule: string | null;
  text: string;
  state: 'flagged' | 'parked';
  /** There is nothing to decide: it will never arrive, and somebody has to know. */
  isNotice: boolean;
  /** What is gone once it is discarded. */
  willLose: string[];
  /** The hours that it is about. */
  segmentId: string | null;
}

/** Whether the cloud takes nothing more of the work, so that all that was done there since waits behind the gesture. */
export const isWholeWorkRefused = ({ rule }: Pick<WorkQueueIssue, 'rule'>): boolean =>
  WHOLE_WORK_RULES.some((known) => known === rule);

/** What its person has done since on a work of which the cloud takes nothing from them. */
export const waitingBehind = (
  db: LocalDb,
  lane: string,
  { signerUserId }: Pick<QueuedCommand, 'signerUserId'>,
): QueuedCommand[] => queuedInLane(db, lane).filter((other) => other.signerUserId === signerUserId);

/** In the order of the queue. */
export const workQueueIssues = (db: LocalDb): WorkQueueIssue[] =>
  stuckWorkCommands(db).map((command) => issueOf(db, command));

function issueOf(db: LocalDb, command: StuckCommand): WorkQueueIssue {
  const { id, kind, rule, state, signerUserId } = command;
  const workId = workIdOf(db, command.lane);
  const copy = workId === null ? null : readFieldWork(db, workId);
  const workTitle = workId === null ? 'Censimento' : titleOf(copy);
  const segment = workId === null ? null : stuckSegmentOf(db, command, { id: workId, title: workTitle, copy });
  const isOfWork = isWholeWorkRefused(command) && command.lastError !== BOTH_LINES;
  const service = isOfWork ? null : serviceOf(copy, command);
  const text = issueText(db, command, segment);
  return {
    id,
    workId,
    workTitle,
    colleague: signerUserId === null || signerUserId === whoIsAtWork() ? null : colleagueName(signerUserId),
    kind,
    rule,
    text: service ? `${service}: ${text}` : text,
    state,
    isNotice: state === 'flagged' && isGivenUp(kind, rule),
    willLose: state === 'parked' ? [] : lossesOf(db, command, segment),
    segmentId: segment?.id ?? null,
  };
}

const workIdOf = (db: LocalDb, lane: string): string | null =>
  isMediaLane(lane) ? (readFieldMedia(db, lane.slice(MEDIA_LANE_PREFIX.length))?.workId ?? null) : workIdOfLane(lane);

const titleOf = (work: FieldWork | null): string =>
  work?.title || (work?.number == null ? 'Intervento' : `Intervento n. ${work.number}`);

/** Several may wait for an answer on one work. */
function serviceOf(copy: FieldWork | null, { kind, variables }: StuckCommand): string | undefined {
  const input = isRecord(variables) && isRecord(variables.input) ? variables.input : {};
  return kind === 'addWorkProduct' ? copy?.lines.find(({ id }) => id === input.id)?.name : undefined;
}

function lossesOf(db: LocalDb, command: StuckCommand, segment: StuckSegment | null): string[] {
  const { kind, variables } = command;
  const loss = lossOf(kind, variables);
  if (isWholeWorkRefused(command)) {
    const behind = waitingBehind(db, command.lane, command);
    return [loss, ...behind.map((other) => lossOf(other.kind, parseJson(other.variables)))];
  }
  if (!segment) return [loss];
  const hours = segment.period && `${segment.period.label} di ${segment.workLabel}`;
  if (kind !== 'addWorkSegment') return [hours ? `${loss} (${hours})` : loss];
  const dependents = dependentsOfAdd(db, workLaneOf(segment.workId), segment.id);
  return [hours ? `il periodo ${hours}` : loss, ...dependents.map((other) => lossOf(other.kind, other.variables))];
}
