import { enqueueReceiptUpload } from '../fiscal/delivery-reports';
import { ledgerMarkCompleted, type FiscalNumbers } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { noteLedger } from './note-ledger';
import type { StackCore } from './stack-core';

/**
 * The job is on paper. A fiscal document's numbers are in the outbox with it or not at all, and a job that was completed
 * before is neither changed nor reported again.
 */
export function completeLedgerEntry(core: StackCore, id: string, numbers?: FiscalNumbers): void {
  const { db, locationId, kick } = core;
  const upload = noteLedger('markCompleted', () =>
    db.transaction(() => {
      ledgerMarkCompleted(db, id, numbers);
      return enqueueReceiptUpload(db, ledgerEntry(db, id)!, locationId);
    }),
  );
  if (upload === 'enqueued') kick();
}
