import { parseJsonRecord } from '../../domain/json';
import { filledText } from '../../domain/json-shape';
import { paymentTerminalIdOf } from '../../domain/payments/receipt-job/read-payload';
import { readLocationHub } from '../../store/catalogue/readers/tills';
import type { LocalDb } from '../../store/local-db';
import { readKnownLocations } from '../../store/settings/session-identity';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';

/** The location that owes the document. Null when the payload doesn't say, as once the ledger has emptied it. */
export const jobLocationOf = (payload: string): string | null => filledText(parseJsonRecord(payload).locationId);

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
