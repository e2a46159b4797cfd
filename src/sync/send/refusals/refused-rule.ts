import type { GraphqlRequestError } from '../../../api/graphql-executor';

const CODES_WITH_RULE: ReadonlySet<string | undefined> = new Set([
  'ORDERS_VALIDATION_ERROR',
  'PAYMENTS_VALIDATION_ERROR',
  'CUSTOMER_INVALID',
  'NOT_FOUND',
  'BAD_REQUEST',
]);

/** The rule that the command broke; null when the answer names none that this version could know. */
export function refusedRuleOf({ code, extensions }: GraphqlRequestError): string | null {
  // The table was joined, split or carried off before the cloud heard of the order.
  if (code === 'TABLE_NOT_ORDERABLE') return 'table_not_orderable';
  const rule = CODES_WITH_RULE.has(code) ? extensions?.rule : null;
  return typeof rule === 'string' ? rule : null;
}
