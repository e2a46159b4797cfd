import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import type { FiscalResult } from '../../printers/fiscal/documents/fiscal-result';
import { enqueueReceiptUpload } from '../fiscal/delivery-reports';
import { ledgerMarkDigitalCopyPending } from '../ledger/digital-copy-marks';
import type { PrintLedgerEntry } from '../ledger/ledger-entry';
import { ledgerMarkCompleted, type FiscalNumbers } from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { noteLedger } from './note-ledger';
import type { StackCore } from './stack-core';

type Printed = FiscalNumbers & Pick<FiscalResult, 'ereceipt'>;

/**
 * The job is on paper. A fiscal document's numbers are in the outbox with it or not at all, and a job that was completed
 * before is neither changed nor reported again.
 */
export function completeLedgerEntry(core: StackCore, id: string, result: Printed = {}): void {
  const { db, locationId, kick, digitalCopies } = core;
  const complete = () =>
    db.transaction(() => {
      ledgerMarkCompleted(db, id, result);
      const job = ledgerEntry(db, id)!;
      return { job, upload: enqueueReceiptUpload(db, job, locationId), hasCopy: expectCopy(core, job, result) };
    });
  noteLedger('markCompleted', complete, ({ job, upload, hasCopy }) => {
    if (upload === 'enqueued') kick();
    if (hasCopy) digitalCopies.start(job);
  });
}

/** The document stands without its copy, too. */
function expectCopy({ db, now, digitalCopies }: StackCore, job: PrintLedgerEntry, result: Printed): boolean {
  try {
    const isWanted = digitalCopies.isWanted(job, result);
    if (isWanted) ledgerMarkDigitalCopyPending(db, job.id, now().toISOString());
    return isWanted;
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('copia digitale: raccolta non registrata', job.id, messageOf(error));
    return false;
  }
}
