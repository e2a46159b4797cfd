import { parseJsonRecord } from '../../../domain/json';
import { isText } from '../../../domain/json-shape';
import type { LocalDb } from '../../../store/local-db';
import { tillNow } from '../../../store/till-time';
import { toldSince, type FlaggedCommand } from './outbox-queries';
import { MOTHER_PRINT_NOTICE_RULE, UNPAID_CLOSING_RULE, type CommandState } from './command-state';

// A settled command is also the till's memory of why something a person did has not happened. For ten minutes the
// screens can tell.
const WINDOW_MS = 10 * 60_000;
export const TABLE_MOVE_REFUSAL_WINDOW_MS = WINDOW_MS;
export const MOTHER_PRINT_NOTICE_WINDOW_MS = WINDOW_MS;
export const CUSTOMER_DEMOTION_REFUSAL_WINDOW_MS = WINDOW_MS;
export const ORDER_CLOSED_ELSEWHERE_WINDOW_MS = WINDOW_MS;

interface Memory {
  id: string;
  kind: string;
  state: CommandState;
  lane: string | null;
  variables: string;
  lastError: string | null;
  updatedAt: string;
}

const NEWEST_FIRST = 'updated_at DESC, seq DESC';

function recall(db: LocalDb, now: number, windowMs: number, which: string, order = NEWEST_FIRST): Memory[] {
  return db.all(
    `SELECT id, kind, state, order_id AS lane, variables, last_error AS lastError, updated_at AS updatedAt FROM outbox_command
      WHERE updated_at >= ? AND ${which} ORDER BY ${order}`,
    [new Date(now - windowMs).toISOString()],
  );
}

export interface TableMoveRefusal {
  orderId: string;
  tableId: string | null;
  updatedAt: string;
}

export function recentTableMoveRefusals(db: LocalDb, now = tillNow(db)): TableMoveRefusal[] {
  const which = `state = 'discarded' AND kind = 'moveOrderToTable' AND rule = 'table_occupied' AND order_id IS NOT NULL`;
  return recall(db, now, TABLE_MOVE_REFUSAL_WINDOW_MS, which).map(({ lane, variables, updatedAt }) => ({
    orderId: lane!,
    tableId: textMember(variables, 'tableId'),
    updatedAt,
  }));
}

export interface MotherPrintNotice {
  commandId: string;
  orderId: string | null;
  notice: string | null;
  updatedAt: string;
}

export function recentMotherPrintNotices(db: LocalDb, now = tillNow(db)): MotherPrintNotice[] {
  const which = `state = 'done' AND rule = '${MOTHER_PRINT_NOTICE_RULE}'`;
  return recall(db, now, MOTHER_PRINT_NOTICE_WINDOW_MS, which).map(({ id, lane, lastError, updatedAt }) => ({
    commandId: id,
    orderId: lane,
    notice: lastError,
    updatedAt,
  }));
}

export interface CustomerDemotionRefusal {
  customerId: string;
  updatedAt: string;
}

/** Customers who were to lose their fiscal data, but have documents issued to them. */
export function recentCustomerDemotionRefusals(db: LocalDb, now = tillNow(db)): CustomerDemotionRefusal[] {
  const which = `state = 'discarded' AND kind = 'updateCustomer' AND rule = 'customer_has_documents' AND order_id IS NOT NULL`;
  return recall(db, now, CUSTOMER_DEMOTION_REFUSAL_WINDOW_MS, which).map(({ lane, updatedAt }) => ({
    customerId: lane!,
    updatedAt,
  }));
}

export interface UnpaidClosing {
  orderId: string;
  /** It came back open with what is missing; otherwise the cloud had closed it before anybody could tell. */
  isOpenAgain: boolean;
  updatedAt: string;
}

/** Orders that were closed here though not everything on them was paid. */
export function recentUnpaidClosings(db: LocalDb, now = tillNow(db)): UnpaidClosing[] {
  const which = `state IN ('done', 'discarded') AND rule = '${UNPAID_CLOSING_RULE}' AND order_id IS NOT NULL`;
  return recall(db, now, WINDOW_MS, which).map(({ lane, state, updatedAt }) => ({
    orderId: lane!,
    isOpenAgain: state === 'discarded',
    updatedAt,
  }));
}

export const recentlyTold = (db: LocalDb, now = tillNow(db)): FlaggedCommand[] =>
  toldSince(db, new Date(now - WINDOW_MS).toISOString());

export interface OrderClosedElsewhere {
  orderId: string;
  /** The first thing done on the order that came too late, and the line that it was to add. */
  kind: string;
  itemId: string | null;
  updatedAt: string;
  /** How much else came too late. */
  others: number;
}

const ADDS_A_LINE: ReadonlySet<string> = new Set(['addOrderItem', 'addFreeOrderItem']);

export function recentOrderClosedElsewhere(db: LocalDb, now = tillNow(db)): OrderClosedElsewhere[] {
  const which = `state = 'discarded' AND rule = 'order_not_open' AND order_id IS NOT NULL`;
  const orders = new Map<string, OrderClosedElsewhere>();
  for (const { lane, kind, variables, updatedAt } of recall(db, now, ORDER_CLOSED_ELSEWHERE_WINDOW_MS, which, 'seq')) {
    const known = orders.get(lane!);
    if (known) known.others += 1;
    else {
      const itemId = ADDS_A_LINE.has(kind) ? textMember(variables, 'id') : null;
      orders.set(lane!, { orderId: lane!, kind, itemId, updatedAt, others: 0 });
    }
  }
  return [...orders.values()];
}

function textMember(variables: string, member: string): string | null {
  const value = parseJsonRecord(variables)[member];
  return isText(value) ? value : null;
}
