import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { PrintLedgerEntry } from '../../ledger/ledger-entry';
import { ledgerFillFiscalNumbers, ledgerMarkRequeuedByCheck, type FiscalNumbers } from '../../ledger/ledger-moves';
import { ledgerEntry } from '../../ledger/ledger-reads';
import { completeLedgerEntry } from '../../stack/complete-ledger-entry';
import { toHubEntry } from '../../stack/hub-entry';
import { noteLedger } from '../../stack/note-ledger';
import type { StackCore } from '../../stack/stack-core';
import { enqueueReceiptUpload } from '../delivery-reports';

// The printer's own counters can tell what became of a document that nobody was sure of.

/** It came out. One that somebody has closed without its numbers gets them now. */
export function closeNeedsCheckAsEmitted(
  core: StackCore,
  { id, status }: Pick<PrintLedgerEntry, 'id' | 'status'>,
  numbers: FiscalNumbers,
): void {
  const { db, locationId, kick } = core;
  if (status === 'needs_check') return completeLedgerEntry(core, id, numbers);
  const fill = () =>
    db.transaction(() => {
      ledgerFillFiscalNumbers(db, id, numbers);
      return enqueueReceiptUpload(db, ledgerEntry(db, id)!, locationId);
    });
  noteLedger('fillFiscalNumbers', fill, (upload) => upload === 'enqueued' && kick());
}

/** It didn't come out, and prints now. */
export function requeueNeedsCheck(
  { db, enqueue }: StackCore,
  judged: Pick<PrintLedgerEntry, 'id' | 'sentAt'>,
  reason: string,
): void {
  const { id } = judged;
  noteLedger('markRequeuedByCheck', () => ledgerMarkRequeuedByCheck(db, judged, reason));
  const job = ledgerEntry(db, id);
  if (job?.status !== 'queued') return;
  enqueue(toHubEntry(job)).catch((error) =>
    log.error('riaccodamento da needs_check non riuscito', id, messageOf(error)),
  );
}
