import { parseJson } from '../../../domain/json';
import type { LocalDb } from '../../../store/local-db';
import { tillInstant, tillNow } from '../../../store/till-time';
import { MOTHER_PRINT_NOTICE_RULE, UNPAID_CLOSING_RULE, type CommandState } from './command-state';
import type { FlaggedCommand } from './outbox-queries';

/** What people have to know of it: the order may be read again without. */
export interface OutcomeFacts {
  /** The dishes that it was about, "2 Caffè", and their line. */
  what?: string;
  lineId?: string;
  /** What they cost, or what is missing on the bill. */
  cents: number;
  /** What the guests had back when their bill was closed. */
  givenBackCents?: number;
}

/** A gesture that is settled, though not as whoever made it wanted it, and that nobody has seen to yet. */
export interface UnseenOutcome extends FlaggedCommand {
  state: CommandState;
  /** As the order had them then; null where nothing was noted. */
  facts: OutcomeFacts | null;
  /** Nobody has to see to it: it is told for `TRIFLE_MS` and no longer. */
  isTrifle: boolean;
}

export const TRIFLE_MS = 600_000;

/** Told also where nothing is left among the issues. */
const ALWAYS_TOLD = [
  MOTHER_PRINT_NOTICE_RULE,
  UNPAID_CLOSING_RULE,
  'order_not_open',
  'table_occupied',
  'customer_has_documents',
];

/** Neither dishes nor money, no document, and the guests sit where their order is. */
const TRIFLES = `('setOrderNote', 'setOrderPeople', 'setOrderCustomer', 'setOrderPickup', 'setOrderDelivery', 'reorderOrderItems',
  'addOrderCourse', 'createCustomer', 'createLiteCustomer', 'updateCustomer', 'promoteCustomer', 'setCustomerArchived',
  'createContact', 'updateContact', 'createAddress', 'updateAddress')`;

/** The same, once the order is over: dishes that are on no bill are noted in the facts. */
const TRIFLES_TOO_LATE = `('addOrderItem', 'addFreeOrderItem', 'submitOrder', 'moveOrderToTable', 'closeOrder', 'cancelOrder',
  'discardOrder')`;

const IS_TRIFLE = `(kind IN ${TRIFLES}
  OR (kind = 'updateOrderItem' AND instr(variables, '"note":'))
  OR (rule = 'order_not_open' AND kind IN ${TRIFLES_TOO_LATE} AND facts IS NULL))`;

/** The plus keeps SQLite from walking through a week of commands by their state, where those with a rule are a few. */
const UNSEEN = `seen_at IS NULL AND rule IS NOT NULL AND +state IN ('done', 'discarded')`;

/** In the order in which they were made. */
export const unseenOutcomes = (db: LocalDb): UnseenOutcome[] =>
  db
    .all<Omit<UnseenOutcome, 'facts' | 'isTrifle'> & { facts: string | null; isTrifle: number }>(
      `SELECT id, kind, order_id AS orderId, variables, occurred_at AS occurredAt, updated_at AS updatedAt,
        last_error AS lastError, rule, made_by_user_id AS madeByUserId, actor_user_id AS actorUserId, state,
        facts, ${IS_TRIFLE} AS isTrifle FROM outbox_command
      WHERE ${UNSEEN} AND +order_id IS NOT NULL
        AND (told_at IS NOT NULL OR rule IN (SELECT value FROM json_each(?)))
        AND (updated_at > ? OR NOT isTrifle) ORDER BY seq`,
      [JSON.stringify(ALWAYS_TOLD), new Date(tillNow(db) - TRIFLE_MS).toISOString()],
    )
    .map((outcome) => ({
      ...outcome,
      facts: (parseJson(outcome.facts) as OutcomeFacts | undefined) ?? null,
      isTrifle: outcome.isTrifle === 1,
    }));

/** Somebody has seen to it, and to what had come of the same before; or to a paid order whose dishes nobody had sent. */
export function noteOutcomeSeen(db: LocalDb, id: string): void {
  // What may still be refused has yet to be told.
  db.run(
    `UPDATE outbox_command SET seen_at = ? WHERE order_id = ? AND CASE state WHEN 'discarded' THEN kind = 'submitOrder'
      ELSE rule IS NULL AND (state = 'done' OR kind = 'recordPayment') END`,
    [tillInstant(db), id],
  );
  const [outcome] = db.all<{ orderId: string; rule: string; seq: number }>(
    `SELECT order_id AS orderId, rule, seq FROM outbox_command WHERE id = ? AND ${UNSEEN}`,
    [id],
  );
  if (!outcome) return;
  const { orderId, rule, seq } = outcome;
  db.run(`UPDATE outbox_command SET seen_at = ? WHERE ${UNSEEN} AND order_id = ? AND rule = ? AND seq <= ?`, [
    tillInstant(db),
    orderId,
    rule,
    seq,
  ]);
}

export const noteOutcomeFacts = (db: LocalDb, id: string, facts: OutcomeFacts): void =>
  void db.run(`UPDATE outbox_command SET facts = json_patch(COALESCE(facts, '{}'), ?) WHERE id = ?`, [
    JSON.stringify(facts),
    id,
  ]);
