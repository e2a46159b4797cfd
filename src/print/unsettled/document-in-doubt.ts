import { Observed } from '../../platform/observed';
import type { HubEntry } from '../stack/hub-entry';
import type { HubLedger } from '../stack/hub-ledger';

/** A document that somebody wants to say something about. */
export interface DocumentInDoubt {
  entry: HubEntry;
  /** Whether it came out, or, of one that failed, only under which number. */
  mode: 'needs_check' | 'record';
}

/** One question at a time, on whatever page it is asked. */
export const documentInDoubt = new Observed<DocumentInDoubt | null>(null);

/** One that failed, and that nobody may want any more. */
export const documentToDiscard = new Observed<HubEntry | null>(null);

export const askToDiscard = (ledger: Pick<HubLedger, 'failed'>, id: string): void =>
  documentToDiscard.set(ledger.failed().find((failed) => failed.id === id) ?? null);

/** Asks nothing about a document that has been settled since it was drawn. */
export function checkDocument(ledger: Pick<HubLedger, 'needsCheck'>, id: string | undefined): void {
  const entry = ledger.needsCheck().find((waiting) => waiting.id === id);
  if (entry) documentInDoubt.set({ entry, mode: 'needs_check' });
}
