import { serverAnswered } from '../../../api/graphql-executor';
import type { FieldWorkRule } from '../../../sync/refusals/work-rules';

export const NOT_FOUND_RULE = 'not_found' satisfies FieldWorkRule;
export const PERMISSION_MISSING_RULE = 'permission_missing' satisfies FieldWorkRule;
export const WORK_OVERDUE_BLOCKED_RULE = 'work_overdue_blocked' satisfies FieldWorkRule;
export const WORK_CLOSE_INCOMPLETE_RULE = 'work_close_incomplete' satisfies FieldWorkRule;
/** Somebody went on with a work whose "Fatto" had arrived: only the office can open it again. */
export const WORK_ALREADY_DONE_RULE = 'work_already_done' satisfies FieldWorkRule;

const CODES_WITH_RULE: readonly unknown[] = ['WORK_VALIDATION_ERROR', 'STOCK_VALIDATION_ERROR'];

/** The rule that a command broke; null when nobody judged it, or when the answer names none. */
export function workRuleOf(error: unknown): string | null {
  if (!serverAnswered(error)) return null;
  const { code, extensions } = error;
  if (code === 'NOT_FOUND' || (code === 'INTERNAL_SERVER_ERROR' && extensions?.status === 404)) return NOT_FOUND_RULE;
  if (code === 'PERMISSION_DENIED') return PERMISSION_MISSING_RULE;
  const rule = CODES_WITH_RULE.includes(code) ? extensions?.rule : null;
  return typeof rule === 'string' ? rule : null;
}
