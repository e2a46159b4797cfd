import type { PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerMarkFailed, ledgerMarkNeedsCheck } from '../ledger/ledger-moves';
import { noteLedger, unlessSettled } from '../stack/note-ledger';
import type { StackCore } from '../stack/stack-core';
import { enqueuePrintFailureReport, type PrintFailureReport } from './delivery-reports';

export interface FiscalFailure extends Pick<PrintFailureReport, 'failure' | 'reason'> {
  detail?: string | null;
  printerId?: string | null;
  /** For the ledger: a reason code, or a sentence for the operator. */
  error: string;
  /** Told apart where somebody has to look at the paper. */
  needsCheckCause?: 'printer_refused';
}

/**
 * The document isn't on paper, or nobody knows. The cloud hears it with the ledger's mark, and also when somebody has
 * settled the job in the meantime; but the mark never stands alone.
 */
export function recordFiscalFailure(
  { db, locationId, now, kick }: StackCore,
  job: Pick<PrintLedgerEntry, 'id' | 'kind' | 'subjectId'> & { payload?: string },
  { error, needsCheckCause, failure, reason, detail = null, printerId = null }: FiscalFailure,
): void {
  const at = now().toISOString();
  const report = () =>
    db.transaction(() => {
      if (failure === 'refused') unlessSettled('markFailed', () => ledgerMarkFailed(db, job.id, error));
      else unlessSettled('markNeedsCheck', () => ledgerMarkNeedsCheck(db, job.id, error, needsCheckCause));
      const told = { failure, reason, detail, printerId };
      return enqueuePrintFailureReport(db, job, locationId, told, at);
    });
  noteLedger('fiscalReport', report, (isReported) => isReported && kick());
}
