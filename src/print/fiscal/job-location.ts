import { isRecord, parseJson } from '../../domain/json';
import { filled, paymentTerminalIdOf } from '../../domain/payments/receipt-job/read-payload';
import { readLocationHub } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readKnownLocations } from '../../store/settings/session-identity';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';

/** The location that owes the document. Null when the payload doesn't say, as once the ledger has emptied it. */
export function jobLocationOf(payload: string): string | null {
  const job = parseJson(payload);
  return isRecord(job) ? filled(job.locationId) : null;
}

/** A device that goes to work at another location takes its ledger along: what is left there waits for it to come back. */
export const isFromElsewhere = ({ payload }: Pick<PrintLedgerEntry, 'payload'>, locationId: string): boolean =>
  (jobLocationOf(payload) ?? locationId) !== locationId;

/** Whether its own location has a hub that can print it: not where that was this device. */
export function hubMayTake(db: LocalDb, { kind, payload }: Pick<PrintLedgerEntry, 'kind' | 'payload'>): boolean {
  const hub = readLocationHub(db, jobLocationOf(payload) ?? '')?.fiscalHubTerminalId ?? null;
  return kind === 'receipt' && hub !== null && hub !== paymentTerminalIdOf(payload);
}

export function elsewhereText(db: LocalDb, { payload }: Pick<PrintLedgerEntry, 'payload'>): string {
  const name = readKnownLocations(db).find(({ id }) => id === jobLocationOf(payload))?.name;
  return `è ${name ? `della sede «${name}»` : 'di un’altra sede'}: esce quando questa cassa torna lì`;
}
