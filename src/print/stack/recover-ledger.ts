import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { enqueuePrintFailureReport, PRINT_FAILURE_REASON } from '../fiscal/delivery-reports';
import { isUploadableKind } from '../ledger/ledger-entry';
import { ledgerPrinting, ledgerQueued } from '../ledger/ledger-reads';
import { ledgerRecoverOnBoot } from '../ledger/ledger-recovery';
import { toHubEntry } from './hub-entry';
import { unlessSettled } from './note-ledger';
import type { StackCore } from './stack-core';

/** Takes up what the till left behind when it was closed: all that is queued prints now. */
export function recoverLedger(core: StackCore): void {
  try {
    const { requeued, needsCheck } = settleInterrupted(core);
    if (requeued + needsCheck > 0) {
      log.info('stampa: ripartenza del ledger', `${requeued} da riaccodare`, `${needsCheck} da verificare`);
    }
    offerQueued(core);
  } catch (error) {
    log.error('stampa: ripartenza del ledger non riuscita', messageOf(error));
  }
}

/** The cloud hears in the same transaction of every document that may be on paper. */
function settleInterrupted({ db, locationId, now, kick }: StackCore) {
  const at = now().toISOString();
  let reports = 0;
  const recovered = db.transaction(() => {
    for (const document of ledgerPrinting(db).filter(({ kind }) => isUploadableKind(kind))) {
      const { printerId } = document;
      const report = {
        failure: 'uncertain',
        reason: PRINT_FAILURE_REASON.interrupted,
        detail: null,
        printerId,
      } as const;
      if (unlessSettled('fiscalReport', () => enqueuePrintFailureReport(db, document, locationId, report, at)))
        reports++;
    }
    return ledgerRecoverOnBoot(db);
  });
  if (reports > 0) kick();
  return recovered;
}

/** Offers every queued job to its printers, in the order in which they print. */
function offerQueued({ db, enqueue }: StackCore): void {
  for (const job of ledgerQueued(db)) {
    enqueue(toHubEntry(job)).catch((error) =>
      log.error('stampa: job non riaccodato alla ripartenza', job.id, messageOf(error)),
    );
  }
}
