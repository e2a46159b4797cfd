import type { LocalDb } from '../../../store/local-db';
import { isMediaLane } from '../lanes';
import { HOLDS_ITS_LANE, UNSETTLED } from './command-state';
import { QUEUED_COMMAND_COLUMNS, withOpenToken, type QueuedCommand } from './queued-command';

/** The oldest command of a lane that isn't settled: none behind it leaves before it. */
export interface LaneHead extends QueuedCommand {
  waitsForLane: string | null;
  /** An order isn't closed while somebody has to say what became of a payment on it. */
  closesUnderQuestion: 0 | 1;
}

export type HeadOf = (lane: string | null) => LaneHead | undefined;

const COLUMNS = `${QUEUED_COMMAND_COLUMNS}, command.waits_for_lane AS waitsForLane,
  command.kind = 'closeOrder' AND EXISTS (SELECT 1 FROM outbox_command AS payment
    WHERE payment.order_id = command.order_id AND payment.kind = 'recordPayment' AND payment.state = 'flagged'
  ) AS closesUnderQuestion`;

export function headOfLane(db: LocalDb, lane: string | null): LaneHead | undefined {
  const [head] = db.all<LaneHead>(
    `SELECT ${COLUMNS} FROM outbox_command AS command
      WHERE seq = (SELECT MIN(seq) FROM outbox_command WHERE order_id IS ? AND state IN ${UNSETTLED} AND ${HOLDS_ITS_LANE})`,
    [lane],
  );
  return head && withOpenToken(head);
}

// Goes from lane to lane in the index, past however many commands each of them has. A state's last lane is followed by
// the one without a key.
const HEADS = `
  WITH RECURSIVE
    state (name) AS (VALUES ${UNSETTLED.replaceAll(', ', '), (')}),
    lane (state, key) AS (
      SELECT name, (SELECT MIN(order_id) FROM outbox_command WHERE state = name) FROM state
      UNION ALL
      SELECT state, (SELECT MIN(order_id) FROM outbox_command WHERE state = lane.state AND order_id > key)
        FROM lane WHERE key IS NOT NULL
    ),
    head (seq) AS (
      SELECT MIN((SELECT MIN(seq) FROM outbox_command
        WHERE state = lane.state AND order_id IS key AND ${HOLDS_ITS_LANE}))
        FROM lane GROUP BY key
    )
  SELECT ${COLUMNS} FROM head CROSS JOIN outbox_command AS command ON command.seq = head.seq ORDER BY command.seq`;

/** The head of every lane, oldest first. */
export const headsByLane = (db: LocalDb): Map<string | null, LaneHead> =>
  new Map(db.all<LaneHead>(HEADS).map((head) => [head.orderId, withOpenToken(head)]));

/** Whether the command stands where it is until somebody or something moves it, and its lane behind it. */
export const isHeldUp = ({ state, closesUnderQuestion }: LaneHead): boolean =>
  state === 'flagged' || state === 'parked' || closesUnderQuestion === 1;

/** An answer leaves without a photo that doesn't: it goes again once the photo has arrived. */
export const isStuckUpload = (head: LaneHead): boolean => isMediaLane(head.orderId) && isHeldUp(head);

type Waiting = Pick<LaneHead, 'seq' | 'waitsForLane'>;

/**
 * What a command still waits for in the lane that it names. What was queued there after the command isn't meant: two
 * lanes could wait for each other for good.
 */
function awaited({ seq, waitsForLane }: Waiting, headOf: HeadOf): LaneHead | undefined {
  const head = waitsForLane === null ? undefined : headOf(waitsForLane);
  return head && head.seq < seq ? head : undefined;
}

/** Whether nothing of the lane can leave by itself. */
export const isStuck = (head: LaneHead, headOf: HeadOf): boolean => isHeldUp(head) || waitsInVain(head, headOf);

/** Nothing about a customer arrives before the customer does. */
export const MAKES_CUSTOMER: ReadonlySet<string> = new Set(['createCustomer', 'createLiteCustomer']);

/** Whatever else is stuck holds up its own lane alone. */
const letsOthersPass = ({ kind }: LaneHead): boolean => !MAKES_CUSTOMER.has(kind);

export function waitsInVain(command: Waiting, headOf: HeadOf): boolean {
  const ahead = awaited(command, headOf);
  return ahead !== undefined && isHeldUp(ahead) && !letsOthersPass(ahead);
}

/** Whether the wait is over: nothing is left to wait for, or only what would hold the others up for nothing. */
export function hasWaitedEnough(command: Waiting, headOf: HeadOf): boolean {
  const ahead = awaited(command, headOf);
  return ahead === undefined || (letsOthersPass(ahead) && isStuck(ahead, headOf));
}
