import { APPROVED_KINDS, WORK_COMMAND_KINDS } from '../../../domain/commands/command-kinds';
import type { LocalDb } from '../../../store/local-db';
import { QUEUED } from './command-state';

const listOf = (kinds: readonly string[]) => `(${kinds.map((kind) => `'${kind}'`).join(', ')})`;

/** Somebody's own hours and answers: they are nobody else's to send. */
export const IS_FIELD_WORK = `kind IN ${listOf(WORK_COMMAND_KINDS)}`;

/** Its person has no session any more, and nobody else lends it a name: it leaves by itself once they sign in again. */
export const SIGNED_OUT_RULE = 'signer_signed_out';

const HAS_MONEY_BEHIND = `EXISTS (SELECT 1 FROM outbox_command AS money
  WHERE money.order_id = outbox_command.order_id AND money.seq > outbox_command.seq
    AND money.kind = 'recordPayment' AND money.state IN ${QUEUED})`;

/** Of what changes about a line, only its price takes somebody who may. */
const NEEDS_RIGHTS = `(kind IN ${listOf(APPROVED_KINDS)} AND (kind <> 'updateOrderItem' OR instr(variables, '"unitPriceCents":')))`;

/**
 * Whether a command may leave in the name of whoever is at work without a word from them. What takes more rights than any
 * waiter's doesn't: one could leave, and have the manager's. But no guest's money waits for that question.
 */
export const LEAVES_IN_ANY_NAME = `(NOT ${IS_FIELD_WORK} AND (NOT ${NEEDS_RIGHTS} OR ${HAS_MONEY_BEHIND}))`;

const holds = (condition: string) => (db: LocalDb, id: string) =>
  db.all(`SELECT 1 FROM outbox_command WHERE id = ? AND ${condition}`, [id]).length > 0;

export const leavesInAnyName = holds(LEAVES_IN_ANY_NAME);
export const hasMoneyBehind = holds(HAS_MONEY_BEHIND);
