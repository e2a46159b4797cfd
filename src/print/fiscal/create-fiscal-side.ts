import { log } from '../../platform/log';
import { ledgerMarkRetrying } from '../ledger/ledger-moves';
import { LEDGER_REASON_NO_PRINTER } from '../ledger/ledger-reasons';
import type { FiscalSide } from '../stack/fiscal-side';
import type { HubEntry } from '../stack/hub-entry';
import { noteLedger } from '../stack/note-ledger';
import type { StackCore } from '../stack/stack-core';
import { createAdmission } from './admission/admit-document';
import { createOldDocumentCheck } from './admission/check-old-document';
import { createReceiptEmitter, type EmitReceiptResult } from './admission/emit-receipt';
import { PRINT_FAILURE_REASON } from './delivery-reports';
import type { FiscalJob } from './fiscal-job';
import { createDeviceTurns } from './printers/device-turns';
import { notReadyText } from './printers/health-text';
import { lookAfterPrinters } from './printers/look-after-printers';
import { drivenFiscalPrinters, usableFiscalPrinters } from './printers/own-printers';
import { createPrinterConnection } from './printers/printer-connection';
import { createPrinterReadings, isNotReady } from './printers/printer-readings';
import { createFiscalQueue, type FiscalQueue, type UsableNow } from './queue/fiscal-queue';
import type { UnfinishedRun } from './queue/run-result';
import { recordFiscalFailure } from './record-failure';
import { createFiscalRun } from './run/run-fiscal-job';

export interface FiscalPrinting extends FiscalSide<FiscalJob> {
  /** Answers at once, and may be called in the transaction of the payment. */
  emitReceipt(entry: HubEntry): EmitReceiptResult;
  withdraw: FiscalQueue['withdraw'];
  /** Why the printers print nothing although they answer, in words; null while one of them would. */
  trouble(): string | null;
}

/** Why a document waits again. */
const PUT_BACK: Record<UnfinishedRun['status'], string> = {
  offline: 'stampa fiscale: la RT non ha risposto, il documento torna in coda',
  not_ready: 'stampa fiscale: la RT non è pronta, il documento torna in coda',
  not_started: 'stampa fiscale: documento non costruibile su questa RT, passa a un’altra',
};

/** The fiscal printers of this till, and everything between the ledger and them. */
export function createFiscalSide(core: StackCore): FiscalPrinting {
  const { db } = core;
  const usableDriven = () => usableFiscalPrinters(drivenFiscalPrinters(core));

  const turns = createDeviceTurns(() => queue.retry());
  const readings = createPrinterReadings((printerId) => queue.wake(printerId));
  const withAdapter = createPrinterConnection(core, turns, readings);

  const queue = createFiscalQueue({
    printers: usableNow,
    isReachable: readings.isReady,
    isBusy: turns.isBusy,
    run: createFiscalRun(core, readings, withAdapter),
    onPutBack({ id }, printerId, { status, reason }) {
      log.info(PUT_BACK[status], id, printerId, reason);
      noteLedger('markRetrying', () => ledgerMarkRetrying(db, id, reason));
    },
    onGiveUp(job, lastReason) {
      const { notPrintable, noPrinter } = PRINT_FAILURE_REASON;
      const usable = usableDriven();
      const detail = lastReason ?? (usable.ok ? LEDGER_REASON_NO_PRINTER : usable.reason);
      const reason = lastReason === null ? noPrinter : notPrintable;
      recordFiscalFailure(core, job, { failure: 'refused', error: detail, reason, detail });
    },
  });

  function usableNow(): UsableNow {
    const usable = usableDriven();
    const all = usable.ok ? usable.configs.map(({ id }) => id) : [];
    return { all, of: ({ printerIds }) => all.filter((id) => printerIds.includes(id)) };
  }

  const stopLooking = lookAfterPrinters(core, { turns, readings, withAdapter }, () => queue.status().pending > 0);
  const admitFiscalJob = createAdmission(core);

  return {
    withDevice: turns.withDevice,
    emitReceipt: createReceiptEmitter(core),
    admitFiscalJob,
    checkOldFiscalJob: createOldDocumentCheck(core, admitFiscalJob),
    queue: {
      ...queue,
      stop() {
        stopLooking();
        queue.stop();
      },
    },
    withdraw: queue.withdraw,
    isUnreachable: () => !usableNow().all.some(readings.isReachable),
    trouble() {
      const { all } = usableNow();
      const answering = all.map(readings.readingOf).filter(({ reachable }) => reachable);
      const isStuck = answering.length > 0 && answering.every(({ health }) => isNotReady(health));
      return isStuck ? notReadyText(answering[0]!.health) : null;
    },
  };
}
