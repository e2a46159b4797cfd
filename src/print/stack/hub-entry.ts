import type { PrintJobKind, PrintLedgerEntry } from '../ledger/ledger-entry';

/** A print job on its way through the stack, whoever asked for it. */
export interface HubEntry {
  /** Its key in the ledger: the same job never prints twice. */
  id: string;
  kind: PrintJobKind;
  subjectId: string;
  amountCents: number | null;
  payload: string;
  /** When somebody asked for it. */
  jobAt: string;
  error: string | null;
  /** When the guest asked for the receipt at once. */
  urgentAt?: string | null;
}

export const toHubEntry = (entry: PrintLedgerEntry): HubEntry => {
  const { id, kind, subjectId, amountCents, payload, jobAt, error, urgentAt } = entry;
  return { id, kind, subjectId, amountCents, payload, jobAt, error, urgentAt };
};
