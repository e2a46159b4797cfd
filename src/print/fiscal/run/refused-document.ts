import type { DocumentFate, FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import { MAKES } from '../../../printers/fiscal/makes';
import type { FiscalVendor } from '../../../printers/fiscal/printer-config';

/** How often a document that certainly isn't on paper goes back to the queue by itself. */
export const MAX_AUTO_REQUEUES = 3;

/** What the printer says of its last document after a refusal. Not every make is asked. */
export type RefusalCheck = DocumentFate | { fate: 'unchecked'; before: null; after: null };

/** How the printer was after the refusal. */
export type HealthAfterRefusal = 'not_read' | 'ready' | 'not_ready' | 'unreadable';

export async function refusedDocumentCheck(
  vendor: FiscalVendor,
  adapter: Pick<FiscalAdapter, 'documentAfterRefusal'>,
): Promise<RefusalCheck> {
  if (!MAKES[vendor].tellsFateOfRefused) return { fate: 'unchecked', before: null, after: null };
  return (await adapter.documentAfterRefusal?.()) ?? { fate: 'unknown', before: null, after: null };
}

export interface RefusedDocument {
  check: RefusalCheck;
  health: HealthAfterRefusal;
  requeuesSoFar: number;
}

/** A refusal is final only from a printer that was well: one that was out of paper may have stopped halfway. */
export function refusedDocumentOutcome({
  check: { fate },
  health,
  requeuesSoFar,
}: RefusedDocument): 'failed' | 'requeue' | 'needs_check' {
  if (fate === 'changed' || fate === 'unknown' || health === 'unreadable') return 'needs_check';
  if (health !== 'not_ready') return 'failed';
  if (fate === 'unchecked') return 'needs_check';
  return requeuesSoFar < MAX_AUTO_REQUEUES ? 'requeue' : 'failed';
}

/** For whoever has to look at the paper. */
export function refusedDocumentReason(
  error: string | undefined,
  { fate, before, after }: RefusalCheck,
  health: HealthAfterRefusal,
): string {
  const numbers = `ultimo documento prima: ${before ?? 'non letto'}, dopo: ${after ?? 'non letto'}`;
  const explanations = {
    changed: `dopo il rifiuto la RT ha un documento nuovo (${numbers}): potrebbe averlo emesso`,
    unknown: `dopo il rifiuto il numero dell’ultimo documento della RT non si legge (${numbers}): potrebbe averlo emesso`,
  };
  const explanation =
    fate === 'changed' || fate === 'unknown'
      ? explanations[fate]
      : health === 'unreadable'
        ? 'dopo il rifiuto lo stato della RT non si legge'
        : 'la RT ha rifiutato il documento mentre non era pronta';
  return `${error ?? 'rifiutato dalla RT'} — ${explanation}: controlla se è uscito prima di ristamparlo`;
}
