import { isUnregistered } from '../card/alerts/unregistered-card-txs';
import { formatCents } from '../domain/money/cents';
import { jobLocationOf } from '../print/fiscal/job-location';
import { isUploadableKind } from '../print/ledger/ledger-entry';
import { LEDGER_REASON_INTERRUPTED } from '../print/ledger/ledger-reasons';
import type { SqlRow, SqlValue } from '../store/local-db';
import { AUTO_DISCARDED_RULE, RETRIES_EXHAUSTED_RULE } from '../sync/outbox/queue/command-state';
import { COMMAND_UNSENDABLE } from './issue-title';
import { ITEM_NAME } from './item-name';
import { RECEIPT_CENTS } from './receipt-amount';

/** What the office is told about an issue. */
export interface IssueFacts {
  kind: 'command_rejected' | 'total_divergence' | 'document_needs_check' | 'card_unresolved';
  code: string;
  /** Those without a value are left out. */
  params: Record<string, string | null>;
}

/** One kind of trouble that a person has to look into, as the till's own tables hold it. */
export interface IssueSource {
  table: string;
  /** Which rows are in trouble; the table stands as `found`. */
  where: string;
  /** Rows with the same key are one issue. */
  key: string;
  order: string;
  columns: string;
  /** The rows of one issue, oldest first, each with the `orderNumber` of its order. */
  describe(first: SqlRow, last: SqlRow): IssueFacts;
}

/** Several tries to charge the same order are one question: has the guest paid? */
export const CARD_ISSUE_KEY = `CASE WHEN found.kind = 'payment' AND found.payment_id IS NULL
  THEN COALESCE(found.order_id, found.id) ELSE found.id END`;

const CHARGED_NOT_RECORDED = 'payment_charged_not_recorded';
const CARD_CODES = new Map([
  ['app_restart', 'app_closed_while_terminal_working'],
  ['no_answer_after_ack', 'card_no_answer_after_ack'],
  ['connection_lost', 'card_connection_lost'],
  ['aborted_after_send', 'card_aborted_after_send'],
  ['aborted_after_ack', 'card_aborted_after_ack'],
  ['unreadable_response', 'card_unreadable_response'],
]);

/** Null for a blank text, and for what is none. */
const written = (cell: SqlValue | undefined): string | null => (typeof cell === 'string' && cell.trim()) || null;

const amount = (cents: SqlValue | undefined): string | null => (typeof cents === 'number' ? formatCents(cents) : null);

function stuckCode({ command, rule }: SqlRow): string {
  const code = written(rule) ?? COMMAND_UNSENDABLE;
  const isLostReceipt = code === RETRIES_EXHAUSTED_RULE && command === 'recordPrintedReceipt';
  return isLostReceipt ? 'fiscal_receipt_not_recorded' : code;
}

const OF_COMMANDS = {
  table: 'outbox_command',
  key: 'found.id',
  order: 'found.seq',
  columns: `found.kind AS command, found.rule, found.occurred_at AS occurredAt, work_order.location_id AS locationId,
    ${RECEIPT_CENTS} AS amountCents,
    COALESCE(${ITEM_NAME}, CASE WHEN json_valid(found.variables) THEN 'Z ' || (found.variables ->> '$.zNumber') END) AS item`,
  describe: (first: SqlRow): IssueFacts => ({
    kind: 'command_rejected',
    code: stuckCode(first),
    params: {
      command: written(first.command),
      item: written(first.item),
      amount: amount(first.amountCents),
      orderNumber: written(first.orderNumber),
    },
  }),
};

export const ISSUE_SOURCES = {
  command: {
    ...OF_COMMANDS,
    // A refused payment is one issue, not two.
    where: `found.state = 'flagged' AND NOT EXISTS (SELECT 1 FROM local_payment
      WHERE refused_rule IS NOT NULL AND refused_command_id = found.id)`,
  },

  /** What the till gave up, or put right in a way that people should know of. */
  discard: {
    ...OF_COMMANDS,
    where: `found.state = 'discarded' AND (found.rule = '${AUTO_DISCARDED_RULE}' OR found.told_at IS NOT NULL)`,
  },

  divergence: {
    table: 'divergence',
    where: 'TRUE',
    key: 'found.order_id',
    order: 'found.observed_at, found.id',
    columns: `found.local_total_cents AS deviceCents, found.server_total_cents AS serverCents,
      found.observed_at AS occurredAt, work_order.location_id AS locationId`,
    describe: (_first, last) => ({
      kind: 'total_divergence',
      code: 'totals_diverge',
      params: {
        deviceTotal: amount(last.deviceCents),
        serverTotal: amount(last.serverCents),
        orderNumber: written(last.orderNumber),
      },
    }),
  },

  document: {
    table: 'print_ledger',
    where: `found.status = 'needs_check'`,
    key: 'found.id',
    order: 'found.job_at',
    columns: `found.kind AS document, found.subject_id AS subjectId, found.amount_cents AS amountCents, found.error,
      found.needs_check_cause AS cause, found.payload, found.job_at AS occurredAt`,
    describe: (first) => ({
      kind: 'document_needs_check',
      code: written(first.error) === LEDGER_REASON_INTERRUPTED ? 'app_closed_while_printing' : 'print_outcome_unknown',
      params: {
        document: written(first.document),
        // A sheet for the kitchen has no payment.
        paymentId: isUploadableKind(String(first.document)) ? written(first.subjectId) : null,
        amount: amount(first.amountCents),
        reason: written(first.cause),
      },
    }),
  },

  card: {
    table: 'card_tx',
    where: `found.state = 'unknown'`,
    key: CARD_ISSUE_KEY,
    order: 'found.started_at, found.rowid',
    columns: `found.kind AS direction, found.unknown_reason AS reason, found.amount_cents AS amountCents,
      found.payment_id AS paymentId, found.order_id AS orderId, found.started_at AS occurredAt, work_order.location_id AS locationId`,
    describe: (first) => ({
      kind: 'card_unresolved',
      code:
        first.direction === 'reversal'
          ? 'card_reversal_outcome_unknown'
          : (CARD_CODES.get(written(first.reason) ?? '') ?? 'card_outcome_unknown'),
      params: {
        amount: amount(first.amountCents),
        orderId: written(first.orderId),
        orderNumber: written(first.orderNumber),
        paymentId: written(first.paymentId),
      },
    }),
  },

  /** Guests have paid by card, and no payment says so: another till may ask them again for as long as their order is open. */
  charge: {
    table: 'card_tx',
    where: `found.order_id IN (SELECT id FROM work_order WHERE status = 'open') AND ${isUnregistered('found')}
      AND NOT EXISTS (SELECT 1 FROM local_payment
      WHERE refused_rule IS NOT NULL AND card_tx_id = found.id)`,
    key: 'found.id',
    order: 'found.started_at, found.rowid',
    columns: `found.amount_cents AS amountCents, found.order_id AS orderId, found.started_at AS occurredAt,
      work_order.location_id AS locationId`,
    describe: (first) => ({
      kind: 'card_unresolved',
      code: CHARGED_NOT_RECORDED,
      params: {
        amount: amount(first.amountCents),
        orderId: written(first.orderId),
        orderNumber: written(first.orderNumber),
      },
    }),
  },
  payment: {
    table: 'local_payment',
    where: 'found.refused_rule IS NOT NULL',
    key: 'found.id',
    order: 'found.created_at',
    columns: `found.card_tx_id AS cardTxId, found.order_id AS orderId, found.amount_cents AS amountCents, found.method,
      found.created_at AS occurredAt, found.location_id AS locationId`,
    describe: (first) => ({
      kind: 'command_rejected',
      code: written(first.cardTxId) === null ? 'payment_not_recorded' : CHARGED_NOT_RECORDED,
      params: {
        amount: amount(first.amountCents),
        method: written(first.method),
        orderId: written(first.orderId),
        orderNumber: written(first.orderNumber),
      },
    }),
  },
} as const satisfies Record<string, IssueSource>;

/** Whose issue it is; null where nothing says so. A document says it in what is printed. */
export const issueLocationOf = ({ locationId, payload }: SqlRow): string | null =>
  written(locationId) ?? (typeof payload === 'string' ? jobLocationOf(payload) : null);
