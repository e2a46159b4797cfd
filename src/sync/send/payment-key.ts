import { parseJson } from '../../domain/json';

/** The id of the local payment that a `recordPayment` reports. */
export function paymentKeyOf(variables: string): string | null {
  const { idempotencyKey } = (parseJson(variables) ?? {}) as Record<string, unknown>;
  return typeof idempotencyKey === 'string' && idempotencyKey !== '' ? idempotencyKey : null;
}
