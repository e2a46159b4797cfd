import { log } from '../../platform/log';
import type { FiscalPrinterConfig } from '../../printers/fiscal/printer-config';
import type { PrinterLane } from '../device-queue/sheet-jobs';
import { ledgerMarkRetrying } from '../ledger/ledger-moves';
import { LEDGER_REASON_NO_PRINTER } from '../ledger/ledger-reasons';
import type { FiscalSide } from '../stack/fiscal-side';
import type { HubEntry } from '../stack/hub-entry';
import { noteLedger } from '../stack/note-ledger';
import type { StackCore } from '../stack/stack-core';
import { createAdmission } from './admission/admit-document';
import { createOldDocumentCheck } from './admission/check-old-document';
import { createReceiptEmitter, type EmitReceiptResult } from './admission/emit-receipt';
import { connectPrinters } from './connect-printers';
import { PRINT_FAILURE_REASON } from './delivery-reports';
import { createDigitalCopies } from './digital-copies/digital-copies';
import type { FiscalJob } from './fiscal-job';
import { createPrintTimer } from './opening/print-timer';
import type { RtSettingAlert } from './operations/digital-receipt-setting';
import { createRtOperations, type RtOperations } from './operations/rt-operations';
import { createZReports, type ZReports } from './operations/z-reports';
import { notReadyText } from '../texts/health-text';
import { drivenFiscalPrinters, usableFiscalPrinters } from './printers/own-printers';
import type { WithAdapter } from './printers/printer-connection';
import { isNotReady, type PrinterReading } from './printers/printer-readings';
import { createLastZReports } from './probes/last-z-reports';
import { createPrinterProbes, type PrinterProbes } from './probes/printer-probes';
import { createTicketProbes } from './probes/probe-ticket-printer';
import { createFiscalQueue, type FiscalQueue, type UsableNow } from './queue/fiscal-queue';
import type { UnfinishedRun } from './queue/run-result';
import { recordFiscalFailure } from './record-failure';
import { createPrinterRestarts } from './restarts/printer-restarts';
import { createQuickChecks } from './restarts/quick-checks';
import { createAlreadyVoided, type AlreadyVoided } from './run/already-voided';
import { createFiscalRun } from './run/run-fiscal-job';

export interface FiscalPrinting extends FiscalSide<FiscalJob> {
  /** Answers at once, and may be called in the transaction of the payment. */
  emitReceipt(entry: HubEntry): EmitReceiptResult;
  withdraw: FiscalQueue['withdraw'];
  /** Why the printers print nothing although they answer, in words; null while one of them would. */
  trouble(): string | null;
  operations: RtOperations;
  probes: PrinterProbes & { readLastZAtStart(): Promise<void> };
  /** Of the ticket printers, then of the fiscal ones. */
  printerReadings(): PrinterReading[];
  settingAlerts(): RtSettingAlert[];
  digitalCopies: ReturnType<typeof createDigitalCopies>;
  forClosure: ForClosure;
}

/** What whoever closes the fiscal day, and checks it against the printers, works with. */
export interface ForClosure {
  withAdapter: WithAdapter;
  queue: FiscalQueue;
  isUsableForOpening(printerId: string): boolean;
  averagePrintMs(): number;
  noteRequeuedVoid: AlreadyVoided['noteRequeued'];
  /** For a Z report that the printer made although it never said so. */
  recordClose: ZReports['recordClose'];
  readZReportSoon(printerId: string): void;
}

/** Why a document waits again. */
const PUT_BACK: Record<UnfinishedRun['status'], string> = {
  offline: 'stampa fiscale: la RT non ha risposto, il documento torna in coda',
  not_ready: 'stampa fiscale: la RT non è pronta, il documento torna in coda',
  not_started: 'stampa fiscale: documento non costruibile su questa RT, passa a un’altra',
};

/** The fiscal printers of this till, and everything between the ledger and them. */
export function createFiscalSide(core: StackCore, ticketLanes: () => PrinterLane[]): FiscalPrinting {
  const { db, closure } = core;
  const usableDriven = () => usableFiscalPrinters(drivenFiscalPrinters(core));

  const printers = connectPrinters(core, {
    retry: () => queue.retry(),
    wake: (printerId) => queue.wake(printerId),
    isRestarting: (printerId) => restarts.isRestarting(printerId),
  });
  const { turns, readings, setting, isUsableForOpening } = printers;
  const quickChecks = createQuickChecks(core);
  const restarts = createPrinterRestarts(core, {
    ...printers,
    quickChecks,
    queue: () => queue,
    isReady: readings.isReady,
  });
  const digitalCopies = createDigitalCopies(core, { turns, modeOf: setting.modeOf });
  const printTimer = createPrintTimer();
  const alreadyVoided = createAlreadyVoided(db);

  function onPrinted(config: FiscalPrinterConfig, tookMs: number): void {
    const { id } = config;
    closure.noteDocument(id);
    const isShared = drivenFiscalPrinters(core).some((printer) => printer.id === id && printer.terminalId === null);
    if (closure.isActive() && isShared) printTimer.note(tookMs);
    void digitalCopies.recheckToSend(config);
    restarts.noteDocument(config);
  }

  const queue = createFiscalQueue({
    printers: usableNow,
    isReachable: (printerId) => readings.isReady(printerId) && closure.mayPrintOn(printerId),
    isBusy: turns.isBusy,
    mayUse: closure.mayOpen,
    isOpenable: (printerId) => isUsableForOpening(printerId) && !closure.isZPending(printerId),
    run: createFiscalRun(core, { ...printers, quickChecks, alreadyVoided, onPrinted }),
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
    onDrained: restarts.retryDeferred,
  });

  function usableNow(): UsableNow {
    const usable = usableDriven();
    const all = usable.ok ? usable.configs.map(({ id }) => id) : [];
    return { all, of: ({ printerIds }) => all.filter((id) => printerIds.includes(id)) };
  }

  const zReports = createZReports(core);
  const tickets = createTicketProbes(core, turns, ticketLanes);
  const probes = createPrinterProbes(core, {
    ...printers,
    tickets,
    isAnythingWaiting: () => queue.status().pending > 0,
  });
  const isAtWork = () => queue.status().pending + queue.status().running > 0;
  const readLastZAtStart = createLastZReports(core, { ...printers, zReports, isAtWork });
  const { readZReportSoon, ...operations } = createRtOperations(core, {
    ...printers,
    zReports,
    restart: restarts.restart,
    probe: probes.probeOne,
  });
  const admitFiscalJob = createAdmission(core);

  return {
    withDevice: turns.withDevice,
    emitReceipt: createReceiptEmitter(core),
    admitFiscalJob,
    checkOldFiscalJob: createOldDocumentCheck(core, admitFiscalJob),
    queue: {
      ...queue,
      stop() {
        printers.stop();
        queue.stop();
      },
    },
    withdraw: queue.withdraw,
    operations,
    probes: { ...probes, readLastZAtStart },
    printerReadings: () => [...tickets.readings(), ...readings.all()],
    settingAlerts: setting.alerts,
    digitalCopies,
    forClosure: {
      withAdapter: printers.withAdapter,
      queue,
      isUsableForOpening,
      averagePrintMs: printTimer.average,
      noteRequeuedVoid: alreadyVoided.noteRequeued,
      recordClose: zReports.recordClose,
      readZReportSoon,
    },
    isUnreachable: () => !usableNow().all.some(readings.isReachable),
    trouble() {
      const answering = usableNow().all.filter(readings.isReachable).map(readings.readingOf);
      const isStuck = answering.length > 0 && answering.every((reading) => reading && isNotReady(reading.health));
      return isStuck ? notReadyText(answering[0]!.health) : null;
    },
  };
}
