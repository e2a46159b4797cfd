import type { PrintLedgerEntry, PrintLedgerStatus } from '../ledger/ledger-entry';

/** What became of an operator's decision about a fiscal document, in a sentence for them. */
export type ReceiptActionResult = { ok: true; text: string } | { ok: false; error: string };

export const done = (text: string): ReceiptActionResult => ({ ok: true, text });
export const refused = (error: string): ReceiptActionResult => ({ ok: false, error });

export const UNKNOWN_DOCUMENT = 'questo documento non è nel registro di questa cassa';
export const IN_ANOTHER_ACTION = 'un’altra azione su questo documento aspetta Brimel: riprova tra poco';

const NOT_FAILED: Partial<Record<PrintLedgerStatus, string>> = {
  queued: 'è già in coda: esce appena una RT è libera',
  printing: 'è sulla RT in questo momento',
  completed: 'risulta già chiuso',
  needs_check: 'prima rispondi a «è uscito?» con «Controlla»',
  rerouted: 'lo stampa l’hub',
};

/** Only a document that certainly didn't print is the operator's to decide. Null: it has gone from the ledger. */
export function notFailedText(document: Pick<PrintLedgerEntry, 'status'> | null): string {
  const status = document?.status ?? 'scomparso';
  return NOT_FAILED[status as PrintLedgerStatus] ?? `stato «${status}»`;
}
