import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { CommandState } from '../../sync/outbox/queue/command-state';
import { parkedCount } from '../../sync/outbox/queue/outbox-queries';
import { forgetPrintedSheets } from '../device-queue/printed-sheets';
import { readFiscalPrinters } from '../../store/catalogue/readers/printers';
import { formerHubs } from '../../store/settings/former-hubs';
import { PRINT_FAILURE_REASON } from '../fiscal/delivery-reports';
import { drivenFiscalPrinters } from '../fiscal/printers/own-printers';
import { recordFiscalFailure } from '../fiscal/record-failure';
import type { PrintJobKind, PrintLedgerEntry } from '../ledger/ledger-entry';
import {
  ledgerLeaveToPrinterOf,
  ledgerMarkAdmitted,
  ledgerMarkCompletedByServer,
  ledgerMarkFailed,
  ledgerMarkQueued,
  type FiscalNumbers,
} from '../ledger/ledger-moves';
import * as reads from '../ledger/ledger-reads';
import { LEDGER_REASON_NOT_FISCAL_HUB, LEDGER_REASON_SERVER_UNCERTAIN } from '../ledger/ledger-reasons';
import { ledgerDeleteCompleted } from '../ledger/ledger-retention';
import { recordJob } from '../ledger/record-job';
import { uploadStates } from '../ledger/upload-states';
import { completeLedgerEntry } from './complete-ledger-entry';
import { toHubEntry, type HubEntry } from './hub-entry';
import { noteLedger } from './note-ledger';
import type { StackCore } from './stack-core';

/** A fiscal document on paper that the cloud hasn't recorded. */
export interface NotRecordedDocument {
  id: string;
  kind: PrintJobKind;
  amountCents: number | null;
  completedAt: string | null;
  /** What the cloud, or the till itself, had against its numbers. */
  refusal: string | null;
  /** Its report waits for somebody to sign in. */
  awaitingUser: boolean;
}

/** Why a report doesn't leave by itself any more, though the cloud has said nothing against the document. */
const GIVEN_UP = new Map<CommandState | undefined, string>([
  ['flagged', 'la cassa ha smesso di provare: tocca «Ritenta» fra i gesti fermi'],
  ['discarded', 'la sua registrazione è stata scartata su questa cassa: va sistemato a mano'],
]);

export type HubLedger = ReturnType<typeof createHubLedger>;

/** The ledger of the running stack as its screens and the hub's commands use it. */
export function createHubLedger(core: StackCore) {
  const { db, locationId, enqueue } = core;

  const isOwnPrinter = (printerId: string | null) =>
    readFiscalPrinters(db, locationId).some(({ id, terminalId }) => id === printerId && terminalId === core.terminalId);

  /** A printer makes no second void, and the till's own takes nothing from others. */
  const mayPrintElsewhere = (job: PrintLedgerEntry | null): job is PrintLedgerEntry =>
    job?.kind === 'receipt' &&
    job.sentAt !== null &&
    !isOwnPrinter(job.printerId) &&
    formerHubs(db, locationId).some(({ at }) => at > job.sentAt!);

  function waitForDecision(receipt: PrintLedgerEntry): void {
    if (drivenFiscalPrinters(core).length > 0) {
      return ledgerMarkFailed(db, receipt.id, LEDGER_REASON_SERVER_UNCERTAIN);
    }
    // The hub gets it from the cloud, which hands on nothing that may be on paper.
    const { notFiscalHub: reason } = PRINT_FAILURE_REASON;
    recordFiscalFailure(core, receipt, { failure: 'refused', error: LEDGER_REASON_NOT_FISCAL_HUB, reason });
  }

  return {
    upsertQueued: (job: Parameters<typeof recordJob>[1]) => recordJob(db, job),
    counts: () => reads.ledgerCounts(db),
    failed: () => reads.ledgerFailed(db).map(toHubEntry),
    queued: () => reads.ledgerQueued(db).map(toHubEntry),
    queuedRecent: (limit: number) => reads.ledgerQueuedRecent(db, limit).map(toHubEntry),
    needsCheck: () => reads.ledgerNeedsCheck(db).map(toHubEntry),
    completedSplit: () => reads.ledgerCompletedSplit(db),
    isAwaitingAdmitted: (id: string) => reads.ledgerIsAwaitingAdmitted(db, id),
    lastFiscalOn: (printerId: string) => reads.ledgerLastFiscalOnPrinter(db, printerId),
    otherWithNumbers(id: string, numbers: Required<FiscalNumbers>): HubEntry | null {
      const other = reads.ledgerOtherWithNumbers(db, id, numbers);
      return other && toHubEntry(other);
    },
    printerIdOf: (id: string) => reads.ledgerEntry(db, id)?.printerId ?? null,
    deleteCompleted: (ids?: readonly string[]) => ledgerDeleteCompleted(db, ids),

    /** Somebody has seen it on paper, and may have read its numbers there. */
    markCompleted(id: string, numbers?: FiscalNumbers): void {
      forgetPrintedSheets(db, id);
      const serial = numbers?.printerSerialNumber;
      if (serial) noteLedger('leaveToPrinterOf', () => ledgerLeaveToPrinterOf(db, id, serial));
      completeLedgerEntry(core, id, numbers);
    },

    /** The cloud has the document's numbers already. */
    markRecordedOnServer: (id: string, numbers: FiscalNumbers) =>
      noteLedger('markCompletedByServer', () => ledgerMarkCompletedByServer(db, id, 'issued', numbers)),

    /**
     * Somebody has looked, and it isn't on paper: it prints again, however old it is. Where another till has become the hub
     * since, somebody may say the same there, and the cloud is asked before either prints it.
     */
    markQueued(id: string): void {
      const doubtful = reads.ledgerEntry(db, id);
      if (mayPrintElsewhere(doubtful)) return waitForDecision(doubtful);
      const job = db.transaction(() => {
        ledgerMarkQueued(db, id);
        ledgerMarkAdmitted(db, id);
        return reads.ledgerEntry(db, id)!;
      });
      enqueue(toHubEntry(job)).catch((error) =>
        log.error('stampa: ri-accodamento dopo «non è uscito» non riuscito', id, messageOf(error)),
      );
    },

    notRecorded(): NotRecordedDocument[] {
      const stateOf = uploadStates(db);
      return reads.ledgerNotUploaded(db).map((document) => {
        const { id, kind, amountCents, completedAt, uploadError } = document;
        const state = stateOf(document);
        const refusal = uploadError ?? GIVEN_UP.get(state) ?? null;
        return { id, kind, amountCents, completedAt, refusal, awaitingUser: state === 'parked' };
      });
    },

    /** Reports of all kinds that wait for somebody to sign in. */
    reportsAwaitingUser: () => parkedCount(db),
  };
}
