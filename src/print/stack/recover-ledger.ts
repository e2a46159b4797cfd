import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { houseInstant, onHouseTimeCorrected } from '../../store/server-clock';
import { correctTakeOver } from '../../store/settings/session-choice';
import { enqueuePrintFailureReport, PRINT_FAILURE_REASON } from '../fiscal/delivery-reports';
import { isUploadableKind } from '../ledger/ledger-entry';
import { ledgerPrinting, ledgerQueued } from '../ledger/ledger-reads';
import { ledgerRecoverOnBoot } from '../ledger/ledger-recovery';
import { adoptHouseTime, correctLedgerTimes, ledgerStampsSince } from '../ledger/ledger-times';
import { toHubEntry } from './hub-entry';
import { isLedgerBehind, noteLedger, unlessSettled } from './note-ledger';
import type { StackCore } from './stack-core';

/** Takes up what the till left behind when it was closed: all that is queued prints now. */
export function recoverLedger(core: StackCore): void {
  onceDiskIsWell(() => {
    if (core.isStopped()) return;
    adoptHouseTime(core.db);
    const { requeued, needsCheck } = takeUpLooseJobs(core);
    if (requeued + needsCheck === 0) return;
    log.info('stampa: ripartenza del ledger', `${requeued} da riaccodare`, `${needsCheck} da verificare`);
  }).catch((error) => log.error('stampa: ripartenza del ledger non riuscita', messageOf(error)));
}

/** What was asked for while the till's clock was wrong is as old as it is. Answers what ends it. */
export function keepTimesRight({ db }: Pick<StackCore, 'db'>): () => void {
  // A clock that was set back while the till was off may stand before what the ledger has from then.
  let known: readonly string[] = [];
  onceDiskIsWell(() => void (known = ledgerStampsSince(db, houseInstant()))).catch((error) =>
    log.error('stampa: orari del ledger non letti', messageOf(error)),
  );
  return onHouseTimeCorrected((byMs, since) =>
    noteLedger('correctTimes', () =>
      db.transaction(() => {
        correctLedgerTimes(db, byMs, since, known);
        correctTakeOver(db, byMs, since);
      }),
    ),
  );
}

/** Nobody holds them: the till was closed while they printed, or a full disk lost sight of them. */
export function takeUpLooseJobs(core: StackCore): ReturnType<typeof ledgerRecoverOnBoot> {
  const recovered = settleInterrupted(core);
  offerQueued(core);
  core.digitalCopies.resume();
  return recovered;
}

/** The cloud hears in the same transaction of every document that may be on paper. */
function settleInterrupted({ db, locationId, now, kick, holders }: StackCore) {
  // What came out is known, but not written yet.
  const interrupted = isLedgerBehind() ? [] : ledgerPrinting(db).filter(({ id }) => !holders.isOnItsWay(id));
  const at = now().toISOString();
  let reports = 0;
  const recovered = db.transaction(() => {
    for (const document of interrupted.filter(({ kind }) => isUploadableKind(kind))) {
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
    return ledgerRecoverOnBoot(db, interrupted);
  });
  if (reports > 0) kick();
  return recovered;
}

/** Offers every queued job to its printers, in the order in which they print. */
function offerQueued({ db, enqueue, holders }: StackCore): void {
  for (const job of ledgerQueued(db).filter(({ id }) => !holders.isOnItsWay(id))) {
    enqueue(toHubEntry(job), { waitForOutcome: false }).catch((error) =>
      log.error('stampa: job non riaccodato', job.id, messageOf(error)),
    );
  }
}
