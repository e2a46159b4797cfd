import { isRecord, parseJson } from '../../domain/json';
import { filled } from '../../domain/payments/receipt-job/read-payload';

/** The location that owes the document. Null when the payload doesn't say, as once the ledger has emptied it. */
export function jobLocationOf(payload: string): string | null {
  const job = parseJson(payload);
  return isRecord(job) ? filled(job.locationId) : null;
}
