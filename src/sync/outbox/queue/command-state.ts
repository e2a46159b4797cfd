import { WHOLE_WORK_RULES } from '../../refusals/work-rules';
import { SCAN_LANE_PREFIX, WORK_LANE_PREFIX } from '../lanes';

/**
 * A command tells the cloud what somebody did here. It is written with the change itself, in one transaction, and then lives
 * like this (`command-moves` has every way from one state to the next):
 *
 *   pending ──▶ sending ──▶ done       the cloud has it; forgotten after a week, once its order is closed
 *      ▲            ├─────▶ pending    no answer, or one that may be another next time: it goes again, under the same id
 *      ├──────── flagged ◀──┤          refused: a person tries it again, changes it or gives it up
 *      └──────── parked  ◀──┘          whoever is at work may not send it, or something has to come first: it waits whole
 *                discarded             given up; kept, because people ask about it
 *
 * The cloud does a command once for its id, however often it arrives. So what must be judged anew gets a new id.
 *
 * A lane is what commands queue behind: those about one order, customer, work or photo leave one at a time and in the order in
 * which they were made, and other lanes go on meanwhile. Its key stands in `order_id`, which for an order is the order's own id.
 * Only the first that isn't settled, the lane's head, can leave; one that is flagged or parked there holds up the rest
 * (`HOLDS_ITS_LANE` has the exceptions). A command may also wait for another lane, as a new order does for the one that still
 * has its table (`waits_for_lane`): for what was queued there before it, and no longer than that can leave by itself.
 */
export type CommandState = 'pending' | 'sending' | 'done' | 'flagged' | 'parked' | 'discarded';

// Groups of states as SQL lists. Naming the states that are meant, and never the others, lets the index on `state`
// skip everything that has been settled.

/** On its way: only from here can a send have an outcome. */
export const QUEUED = `('pending', 'sending')`;
/** Not over yet. */
export const UNSETTLED = `('pending', 'sending', 'flagged', 'parked')`;
/** No call can be under way for it, so it may be taken back or changed. */
export const MOVABLE = `('pending', 'flagged')`;

/** What a technician does, with a work or without one. */
export const IN_WORK_OR_SCAN_LANE = `(order_id GLOB '${WORK_LANE_PREFIX}*' OR order_id GLOB '${SCAN_LANE_PREFIX}*')`;

/**
 * The cloud takes nothing of a work from somebody who has lost it, or is blocked: what they have done since waits behind that.
 * A colleague on the same phone goes on.
 */
const WAITS_FOR_ITS_PERSON = `order_id GLOB '${WORK_LANE_PREFIX}*' AND EXISTS (
  SELECT 1 FROM outbox_command AS held WHERE held.order_id = outbox_command.order_id AND held.seq <= outbox_command.seq
    AND held.signer_user_id IS outbox_command.signer_user_id AND (held.state = 'parked'
      OR held.state = 'flagged' AND held.rule IN (${WHOLE_WORK_RULES.map((rule) => `'${rule}'`).join(', ')})))`;

/**
 * A payment that waits for a person holds up no other, and no dish. What somebody did on site and has to decide about
 * holds up nothing else of the work, unless the cloud takes nothing of that work from them at all.
 */
export const HOLDS_ITS_LANE = `(state <> 'flagged' OR (kind <> 'recordPayment'
  AND COALESCE(order_id, '') NOT GLOB '${WORK_LANE_PREFIX}*')) AND NOT (${WAITS_FOR_ITS_PERSON})`;

/** The mother till took a handheld's command, but its sheet did not come out. */
export const MOTHER_PRINT_NOTICE_RULE = 'lan_print_notice';
/** Flagged for so long that the till gave up on it by itself. */
export const AUTO_DISCARDED_RULE = 'command_auto_discarded';
/** Its sends were cut off too often to try again blindly. */
export const SEND_INTERRUPTED_RULE = 'command_send_interrupted';
/** The closing of an order on which something was still due. */
export const UNPAID_CLOSING_RULE = 'order_not_paid';
/** The closing of an order on which too much was paid or is to be invoiced: the bill went down in that very moment. */
export const OVERPAID_CLOSING_RULE = 'order_overpaid';
/** The same, once the guests have the rest back. */
export const REST_GIVEN_BACK_RULE = 'rest_given_back';
/** Its command leaves by itself once somebody with the right is at work. */
export const PERMISSION_MISSING_RULE = 'permission_missing';
/** An invoice can't be made out before somebody has corrected its customer. */
export const CUSTOMER_REFUSED_RULE = 'customer_refused';
/** Its guest has the money back, so the cloud never hears of it. */
export const PAYMENT_RETURNED_RULE = 'payment_returned';
/** The house keeps the money: its order may grow by it, or it has one of its own now. */
export const PAYMENT_KEPT_RULE = 'payment_kept';
/** Answered too often without being accepted. */
export const RETRIES_EXHAUSTED_RULE = 'command_retries_exhausted';
