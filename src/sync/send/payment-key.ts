import { parseJsonRecord } from '../../domain/json';
import { filledText } from '../../domain/json-shape';

/** The id of the local payment that a `recordPayment` reports. */
export function paymentKeyOf(variables: string): string | null {
  return filledText(parseJsonRecord(variables).idempotencyKey);
}
