import type { LocalDb } from '../../../store/local-db';
import { mediaLaneOf } from '../lanes';
import { QUEUED } from './command-state';
import {
  hasWaitedEnough,
  headOfLane,
  headsByLane,
  isHeldUp,
  isStuck,
  isStuckUpload,
  waitsInVain,
  type HeadOf,
  type LaneHead,
} from './lane-heads';
import { readCommand } from './outbox-queries';
import type { QueuedCommand } from './queued-command';

/** The commands that may be sent now, oldest first: at most one of each lane. */
export function nextSendable(db: LocalDb): QueuedCommand[] {
  const heads = headsByLane(db);
  const headOf: HeadOf = (lane) => heads.get(lane);
  return [...heads.values()].filter((head) => maySend(head, headOf));
}

/** Whether `nextSendable` has a command of this lane, without looking through all the others. */
export function hasSendable(db: LocalDb, lane: string): boolean {
  const headOf: HeadOf = (other) => headOfLane(db, other);
  const head = headOf(lane);
  return head !== undefined && maySend(head, headOf);
}

/** Whether the command is still the first of its lane: something may have come back before it since it was chosen. */
export function isFirstInLane(db: LocalDb, commandId: string): boolean {
  const command = readCommand(db, commandId);
  return command !== undefined && headOfLane(db, command.orderId)?.id === commandId;
}

function maySend(head: LaneHead, headOf: HeadOf): boolean {
  return !isHeldUp(head) && hasWaitedEnough(head, headOf) && mediaIsUploaded(head.variables, headOf);
}

const MEDIA_REFERENCE = /"\$media":"([^"]*)"/g;

function mediaIsUploaded(variables: string, headOf: HeadOf): boolean {
  for (const [, mediaId] of variables.matchAll(MEDIA_REFERENCE)) {
    const upload = headOf(mediaLaneOf(mediaId!));
    if (upload && !isStuckUpload(upload)) return false;
  }
  return true;
}

/** Whether the command leaves by itself in the end, however much stands before it now. */
export function canStillLeave(db: LocalDb, commandId: string): boolean {
  const [command] = db.all<Pick<LaneHead, 'orderId' | 'seq' | 'waitsForLane'>>(
    `SELECT seq, order_id AS orderId, waits_for_lane AS waitsForLane FROM outbox_command
      WHERE id = ? AND state IN ${QUEUED}`,
    [commandId],
  );
  if (command === undefined) return false;
  const headOf: HeadOf = (lane) => headOfLane(db, lane);
  const head = headOf(command.orderId);
  return head !== undefined && !isStuck(head, headOf) && !waitsInVain(command, headOf);
}
