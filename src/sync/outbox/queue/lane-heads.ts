import type { LocalDb } from '../../../store/local-db';
import { UNSETTLED } from './command-state';
import { QUEUED_COMMAND_COLUMNS, withOpenToken } from './queued-command';
import type { QueuedCommand } from './queued-command';

/** The oldest command of a lane that isn't settled: none behind it leaves before it. */
export interface LaneHead extends QueuedCommand {
  waitsForLane: string | null;
}

export type HeadOf = (lane: string | null) => LaneHead | undefined;

const COLUMNS = `${QUEUED_COMMAND_COLUMNS}, command.waits_for_lane AS waitsForLane`;

export function headOfLane(db: LocalDb, lane: string | null): LaneHead | undefined {
  const [head] = db.all<LaneHead>(
    `SELECT ${COLUMNS} FROM outbox_command AS command
      WHERE seq = (SELECT MIN(seq) FROM outbox_command WHERE order_id IS ? AND state IN ${UNSETTLED})`,
    [lane],
  );
  return head && withOpenToken(head);
}

/** The head of every lane, oldest first. */
export function headsByLane(db: LocalDb): Map<string | null, LaneHead> {
  const heads = db.all<LaneHead>(
    // Taken by state and lane first, as the index has them, so that only one row for each lane is left to be sorted.
    `WITH head AS (
        SELECT MIN(seq) AS seq FROM (
          SELECT order_id, MIN(seq) AS seq FROM outbox_command WHERE state IN ${UNSETTLED} GROUP BY state, order_id
        ) GROUP BY order_id
      )
      SELECT ${COLUMNS} FROM head CROSS JOIN outbox_command AS command ON command.seq = head.seq ORDER BY command.seq`,
  );
  return new Map(heads.map((head) => [head.orderId, withOpenToken(head)]));
}

/** Whether the command stands where it is until somebody or something moves it, and its lane behind it. */
export const isHeldUp = ({ state }: LaneHead): boolean => state === 'flagged' || state === 'parked';

const isLocalOrder = (db: LocalDb, lane: string): boolean =>
  db.all('SELECT 1 FROM work_order WHERE id = ?', [lane]).length > 0;

/** Whether nothing of the lane can leave by itself. */
export function isStuck(db: LocalDb, head: LaneHead, headOf: HeadOf): boolean {
  return isHeldUp(head) || waitsInVain(db, head.waitsForLane, headOf);
}

/** An order goes past another one that is stuck, but nothing about a customer arrives before the customer does. */
export function waitsInVain(db: LocalDb, waitsForLane: string | null, headOf: HeadOf): boolean {
  if (waitsForLane === null) return false;
  const ahead = headOf(waitsForLane);
  return ahead !== undefined && isHeldUp(ahead) && !isLocalOrder(db, waitsForLane);
}

/** Whether the wait is over: the lane is settled, or it is an order that would hold the others up for nothing. */
export function hasWaitedEnough(db: LocalDb, waitsForLane: string | null, headOf: HeadOf): boolean {
  if (waitsForLane === null) return true;
  const ahead = headOf(waitsForLane);
  return ahead === undefined || (isLocalOrder(db, waitsForLane) && isStuck(db, ahead, headOf));
}
