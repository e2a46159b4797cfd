/*
 * Joins the ledger, the queue and the fiscal printers into one object that the rest of the program
 * drives. Admission decides on a document, the queue picks a printer and runs it, and an
 * unfinished run either puts it back as retrying or ends as a recorded failure. What is heard of
 * the printers wakes the queue and feeds the answers about trouble. The parts need each other in a
 * circle, so some get arrow functions that look up a constant declared further down; none of these
 * may be called before that constant is set.
 */
import { log } from '../../platform/log';
import type { FiscalPrinterConfig } from '../../printers/fiscal/printer-config';
import { StoredRead } from '../../store/db/stored-read';
import type { PrinterLane } from '../device-queue/sheet-jobs';
import { ledgerMarkRetrying } from '../ledger/ledger-moves';
import { LEDGER_REASON_NO_PRINTER, LEDGER_REASON_NOT_FISCAL_HUB } from '../ledger/ledger-reasons';
import type { FiscalSide } from '../stack/fiscal-side';
import type { HubEntry } from '../stack/hub-entry';
import { noteLedger } from '../stack/note-ledger';
import type { StackCore } from '../stack/stack-core';
import { createAdmission } from './admission/admit-document';
import { createOldDocumentCheck } from './admission/check-old-document';
import { createReceiptEmitter, type EmitReceiptResult } from './admission/emit-receipt';
import { createLateReports } from './admission/late-reports';
import { connectPrinters } from './connect-printers';
import { PRINT_FAILURE_REASON } from './delivery-reports';
import { createDigitalCopies } from './digital-copies/digital-copies';
import type { FiscalJob } from './fiscal-job';
import { createPrintTimer } from './opening/print-timer';
import type { RtSettingAlert } from './operations/digital-receipt-setting';
import { createRtOperations, type RtOperations } from './operations/rt-operations';
import { createZReports, type ZReports } from './operations/z-reports';
import { printersInTrouble, type Standstill } from '../texts/standstill-texts';
import {
  drivenFiscalPrinters,
  fiscalPrintersFor,
  fiscalPrintersInUse,
  usableFiscalPrinters,
} from './printers/own-printers';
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
  /** Whether the printer would take a document now: one that is off, or waits for its Z, wouldn't. */
  isReady(printerId: string): boolean;
  /** False for a document that waits for others only. */
  mayWaitFor(printerId: string, jobId: string): boolean;
  /** Why the printers print nothing although they answer; null while one of them would. */
  trouble(): Standstill | null;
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
  // A function, so that each caller sees the printers as they are configured at that moment.
  const usableDriven = () => usableFiscalPrinters(fiscalPrintersInUse(core));

  const zReports = createZReports(core);
  const printers = connectPrinters(core, {
    zReports,
    // `readZReportSoon`, `queue` and `restarts` don't exist yet at this point. Handing them over
    // directly would throw; the arrows look them up when they are called.
    onZFound: (printerId) => readZReportSoon(printerId),
    retry: () => queue.retry(),
    wake: (printerId) => queue.wake(printerId),
    isRestarting: (printerId) => restarts.isRestarting(printerId),
  });
  const { turns, readings, setting, isUsableForOpening } = printers;
  const quickChecks = createQuickChecks(core);
  const restarts = createPrinterRestarts(core, {
    ...printers,
    quickChecks,
    // The queue below takes `restarts.retryDeferred` by value, so the restarts must be built first
    // and can get the queue only through a function.
    queue: () => queue,
    isReady: readings.isReady,
  });
  const digitalCopies = createDigitalCopies(core, { turns, readings, modeOf: setting.modeOf });
  const printTimer = createPrintTimer();
  const alreadyVoided = createAlreadyVoided(db);

  function onPrinted(config: FiscalPrinterConfig, tookMs: number): void {
    const { id } = config;
    closure.noteDocument(id);
    // Shared means a printer this till drives that is assigned to no terminal. Only its times, and
    // only while `closure.isActive()`, go into the average that the closure reads.
    const isShared = drivenFiscalPrinters(core).some((printer) => printer.id === id && printer.terminalId === null);
    if (closure.isActive() && isShared) printTimer.note(tookMs);
    // Not awaited: what follows a printed document doesn't wait for the digital copies.
    void digitalCopies.recheckToSend(config);
    restarts.noteDocument(config);
  }

  const queue = createFiscalQueue({
    printers: usableNow,
    // Two conditions: the printer's last reading is good enough, and the closure lets documents
    // out on it.
    isReachable: (printerId) => readings.isReady(printerId) && closure.mayPrintOn(printerId),
    isBusy: turns.isBusy,
    mayUse: closure.mayOpen,
    // Looser than being ready: a printer that is restarting or within its grace period still
    // counts, but one with a pending Z doesn't.
    isOpenable: (printerId) => isUsableForOpening(printerId) && !closure.isZPending(printerId),
    run: createFiscalRun(core, { ...printers, quickChecks, alreadyVoided, onPrinted }),
    onPutBack({ id }, printerId, { status, reason }) {
      log.info(PUT_BACK[status], id, printerId, reason);
      noteLedger('markRetrying', () => ledgerMarkRetrying(db, id, reason));
    },
    // The end of a document that the queue stops trying. `lastReason` is what the last attempt
    // left behind, or null if there is none.
    onGiveUp(job, lastReason) {
      const { notFiscalHub, notPrintable, noPrinter } = PRINT_FAILURE_REASON;
      // Asked first: if this till has no printer at all for such a document, the state of its
      // printers explains nothing.
      if (fiscalPrintersFor(core, job.kind).length === 0) {
        const error = LEDGER_REASON_NOT_FISCAL_HUB;
        return recordFiscalFailure(core, job, { failure: 'refused', error, reason: notFiscalHub });
      }
      const usable = usableDriven();
      // With a last reason "x" the detail is "x" and the reason `notPrintable`. With null the
      // reason is `noPrinter`, and the detail says why: the configuration's own reason if no
      // printer is usable, else `LEDGER_REASON_NO_PRINTER`.
      const detail = lastReason ?? (usable.ok ? LEDGER_REASON_NO_PRINTER : usable.reason);
      const reason = lastReason === null ? noPrinter : notPrintable;
      recordFiscalFailure(core, job, { failure: 'refused', error: detail, reason, detail });
    },
    onDrained: restarts.retryDeferred,
  });

  // Keeps the order of the configured printers, not that of the document: with a and b usable, a
  // document for c, b and a gets a, b. Both answers are empty when the configuration isn't usable.
  function usableNow(): UsableNow {
    const usable = usableDriven();
    const all = usable.ok ? usable.configs.map(({ id }) => id) : [];
    return { all, of: ({ printerIds }) => all.filter((id) => printerIds.includes(id)) };
  }

  // A printer without a reading counts as healthy here; `wouldPrint` also asks whether it is
  // reachable.
  const healthOf = (printerId: string) => readings.readingOf(printerId)?.health ?? 'ok';
  const wouldPrint = ({ id }: { id: string }) => readings.isReachable(id) && !isNotReady(healthOf(id));

  /** What keeps guests waiting: the printers of receipts that none of their own would print. While none waits, all or none. */
  function stuckPrinters(): FiscalPrinterConfig[] {
    const usable = usableDriven();
    const printers = usable.ok ? usable.configs : [];
    const stuck = printers.filter((printer) => !wouldPrint(printer));
    // No receipt waits: with one of two printers stuck the answer is empty, since the other would
    // print; with both stuck it is both.
    if (queue.pendingWhere(({ kind }) => kind === 'receipt') === 0) return stuck.length < printers.length ? [] : stuck;
    // A receipt for a and b waits for neither while a would print. One for b alone waits for b,
    // even though a is fine.
    const waitsFor = ({ kind, printerIds }: FiscalJob, printerId: string) =>
      kind === 'receipt' &&
      printerIds.includes(printerId) &&
      !printers.some((printer) => printerIds.includes(printer.id) && wouldPrint(printer));
    return stuck.filter(({ id }) => queue.pendingWhere((job) => waitsFor(job, id)) > 0);
  }

  // Another till has become the hub, or somebody in the office has switched a printer off: nothing more is heard of it here.
  const driven = new StoredRead(db);
  const stopFollowing = driven.follow(() => {
    driven.read(() => drivenFiscalPrinters(core));
    // The value read above isn't used: the queue asks `usableNow`, which reads the printers
    // afresh.
    queue.retry();
  });

  const tickets = createTicketProbes(core, turns, ticketLanes);
  const probes = createPrinterProbes(core, {
    ...printers,
    tickets,
    isAnythingWaiting: () => queue.status().pending > 0,
  });
  // Counts running documents too, unlike `isAnythingWaiting`: with none pending and one running,
  // the till is at work but nothing waits.
  const isAtWork = () => queue.status().pending + queue.status().running > 0;
  const readLastZAtStart = createLastZReports(core, { ...printers, zReports, isAtWork });
  // Taken out of the operations because the closure and `onZFound` use it, not whoever works with
  // the operations.
  const { readZReportSoon, ...operations } = createRtOperations(core, {
    ...printers,
    zReports,
    restart: restarts.restart,
    probe: probes.probeOne,
  });
  // Admission and the check of old documents must share this one. It remembers which documents
  // will be offered again; with one each, the same receipt could be put off and offered twice.
  const lateReports = createLateReports(core);
  const admitFiscalJob = createAdmission(core, lateReports);

  return {
    withDevice: turns.withDevice,
    emitReceipt: createReceiptEmitter(core),
    admitFiscalJob,
    checkOldFiscalJob: createOldDocumentCheck(core, admitFiscalJob, lateReports),
    queue: {
      ...queue,
      // Stands after the spread to replace the queue's own `stop`. What could still call
      // `queue.retry()`, the store and the grace period, is stopped before the queue.
      // `forClosure.queue` is the plain queue, whose `stop` ends only itself.
      stop() {
        stopFollowing();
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
    isReady: readings.isReady,
    // Counts the document only if it is pending and not meant for this printer. An id that isn't
    // pending therefore gives true.
    mayWaitFor: (printerId, jobId) =>
      queue.pendingWhere(({ id, printerIds }) => id === jobId && !printerIds.includes(printerId)) === 0,
    forClosure: {
      withAdapter: printers.withAdapter,
      queue,
      isUsableForOpening,
      averagePrintMs: printTimer.average,
      noteRequeuedVoid: alreadyVoided.noteRequeued,
      recordClose: zReports.recordClose,
      readZReportSoon,
    },
    // With a silent and b answering but not ready, both stuck, this is false and `trouble` names
    // b. If nothing is stuck, it is true only when no printer is usable.
    isUnreachable() {
      const stuck = stuckPrinters();
      return stuck.length > 0 ? !stuck.some(({ id }) => readings.isReachable(id)) : usableNow().all.length === 0;
    },
    // Leaves out the silent ones. When none of the stuck printers answers this is null, and
    // `isUnreachable` tells of them instead.
    trouble() {
      const answering = stuckPrinters().filter(({ id }) => readings.isReachable(id));
      return answering.length > 0
        ? printersInTrouble(answering.map(({ id, name }) => ({ name, health: healthOf(id) })))
        : null;
    },
  };
}
