/*
 * Settles a document that admission wouldn't print without asking: it reads what the cloud knows,
 * turns that and the day of the job into one decision, and carries the decision out. Only 'print'
 * can yield a job, after a second pass through admission with the question marked as answered. The
 * other decisions close the row, fail it or arrange to ask again, and return null. The document is
 * held while the request runs, and its state is checked again afterwards.
 */
import type { ServerReceipt } from '../../../api/operations/payments/receipts';
import { messageOf } from '../../../domain/message-of';
import { houseDay } from '../../../domain/time/house-zone';
import { log } from '../../../platform/log';
import { ledgerMarkFailed } from '../../ledger/ledger-moves';
import { ledgerEntry } from '../../ledger/ledger-reads';
import { LEDGER_REASON_PREVIOUS_DAY, LEDGER_REASON_SERVER_UNCERTAIN } from '../../ledger/ledger-reasons';
import { closeFromServer } from '../../stack/close-from-server';
import type { HubEntry } from '../../stack/hub-entry';
import { noteLedger } from '../../stack/note-ledger';
import type { StackCore } from '../../stack/stack-core';
import { PRINT_FAILURE_REASON } from '../delivery-reports';
import type { FiscalJob } from '../fiscal-job';
import { isJobTooOld } from '../job-age';
import { recordFiscalFailure } from '../record-failure';
import type { createAdmission } from './admit-document';
import type { LateReports } from './late-reports';
import { decideOldFiscalJob, serverReceiptAmong, serverStatusOf } from './old-document';

/** A document that waited too long prints only when the cloud says that nobody else has taken care of it. */
export function createOldDocumentCheck(
  core: StackCore,
  admitFiscalJob: ReturnType<typeof createAdmission>,
  { askAgain, mayStillCome }: Pick<LateReports, 'askAgain' | 'mayStillCome'>,
) {
  const { db, locationId, server, now, holders, isStopped } = core;

  async function checkOldFiscalJob(entry: HubEntry): Promise<FiscalJob | null> {
    const { id, jobAt } = entry;
    if (holders.holderOf(id) !== null) return null;
    // Taken before the first `await`, so a second check of the same document finds the holder and
    // leaves. `serverReceiptOf` turns errors into null, so the release below is reached.
    const hold = holders.take(id, 'age_check');
    const receipt = await serverReceiptOf(entry);
    // The operator may have decided in the meantime.
    if (!holders.release(hold) || isStopped() || ledgerEntry(db, id)?.status !== 'queued') return null;

    // What was paid right before midnight comes out with the new day.
    const isFromToday = !isJobTooOld(jobAt, now()) || houseDay(Date.parse(jobAt)) === houseDay(now());
    // A job stamped at 21:30 is still from today at 23:50, but no longer at 00:30, when it is
    // three hours old.
    const decision = decideOldFiscalJob(serverStatusOf(receipt), isFromToday);
    log.info('stampa fiscale: documento vecchio, risposta del server', id, decision);
    switch (decision) {
      case 'print': {
        // Even when the cloud still wants the receipt, a report from elsewhere may be on its way,
        // and printing now could issue it twice.
        if (mayStillCome(entry)) {
          askAgain(entry);
          return null;
        }
        const admission = admitFiscalJob(entry, { serverCleared: true });
        // With `serverCleared` set, admission doesn't answer 'check_with_server'; the comparison
        // only narrows the type.
        return admission === 'check_with_server' ? null : admission;
      }
      case 'close_issued':
      case 'close_discarded':
        closeFromServer(db, id, decision === 'close_issued' ? 'issued' : 'discarded', receipt);
        return null;
      case 'ask_yesterday': {
        const reason = PRINT_FAILURE_REASON.tooOld;
        recordFiscalFailure(core, entry, { failure: 'refused', error: LEDGER_REASON_PREVIOUS_DAY, reason });
        return null;
      }
      case 'ask_uncertain':
        // The cloud knows more about it than this till could report.
        noteLedger('markFailed', () => ledgerMarkFailed(db, id, LEDGER_REASON_SERVER_UNCERTAIN));
        return null;
      case 'retry_later':
        askAgain(entry);
        return null;
    }
  }

  async function serverReceiptOf(entry: HubEntry): Promise<ServerReceipt | null> {
    const { subjectId } = entry;
    try {
      // Without a server the list is empty, so the document is treated as one the cloud said
      // nothing about.
      return serverReceiptAmong((await server?.receiptStates(locationId, [subjectId])) ?? [], entry);
    } catch (error) {
      log.warn('stampa fiscale: stato dello scontrino dal server non letto', subjectId, messageOf(error));
      // A failed request is no verdict: the document stays queued and is asked about again.
      return null;
    }
  }

  return checkOldFiscalJob;
}
