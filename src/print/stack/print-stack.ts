import type { LocalDb } from '../../store/local-db';
import type { TicketPrinter } from '../../sync/gestures/kitchen/ticket-printer';
import { connectClosure } from '../closure/connect-closure';
import type { RtClosure } from '../closure/create-closure';
import { createJobQueue, type JobQueue } from '../device-queue/job-queue';
import { createSheetJobs } from '../device-queue/sheet-jobs';
import { createFiscalSide, type FiscalPrinting } from '../fiscal/create-fiscal-side';
import type { RtOperations } from '../fiscal/operations/rt-operations';
import { createReceiptOperations, type ReceiptOperations } from '../receipts/receipt-operations';
import type { CopyPrinting } from '../sheets/copy-printing';
import { createCopyDrawing, createCopyPrinting } from '../sheets/courtesy-copies';
import { createTicketDrawing, createTicketPrinter } from '../sheets/kitchen-sheets';
import { BLOCKED, CLOSING, PAUSED, Z_FAILED } from '../texts/standstill-texts';
import { CLOSED_BY_HAND, gateOf } from './closure-gate';
import { createHubLedger, type HubLedger } from './hub-ledger';
import type { PrintStackDeps } from './print-stack-deps';
import { createLedgerPurge } from './purge-ledger';
import { keepTimesRight, recoverLedger } from './recover-ledger';
import { createSleeper } from './sleeper';
import { createStackCore } from './stack-core';

type Probes = FiscalPrinting['probes'];

const WAITS_FOR_CLOSURE = { under_way: CLOSING, failed: Z_FAILED };

/** Everything between a gesture and the paper, for one till of one location. */
export interface PrintStack extends CopyPrinting, Probes {
  ledger: HubLedger;
  queue: JobQueue;
  printTicket: TicketPrinter;
  emitReceipt: FiscalPrinting['emitReceipt'];
  /** Why no fiscal document prints although a printer answers; null while one would. */
  fiscalTrouble: FiscalPrinting['trouble'];
  /** What the operator can do about a fiscal document that didn't print. The cloud is asked first. */
  receipts: ReceiptOperations;
  fiscal: RtOperations;
  /** How each printer was when the till last heard of it. */
  printerReadings: FiscalPrinting['printerReadings'];
  /** Where a fiscal printer and the back office don't agree about digital receipts. */
  rtSettingAlerts: FiscalPrinting['settingAlerts'];
  /** Why a printer's day can't be closed by hand now; null when it can. */
  dayCloseObstacle(printerId: string): string | null;
  /** Null where the till wasn't given the means. */
  closure: RtClosure | null;
  /** Deletes what the ledger no longer needs; answers how many jobs went. */
  purgeLedger(): Promise<number>;
  /** For good. What is being printed comes out; what waits stays in the ledger for the next stack. */
  stop(): void;
}

/** Never fails: a till that can't take up its old jobs still prints new ones. */
export function createPrintStack(
  db: LocalDb,
  locationId: string,
  terminalId: string,
  deps: PrintStackDeps,
): PrintStack {
  let stopped = false;
  const { sleep, wakeAll } = createSleeper();
  const core = createStackCore(
    {
      db,
      locationId,
      terminalId,
      sleep,
      isStopped: () => stopped,
      enqueue: (...job) => queue.enqueue(...job),
      closure: gateOf(() => closure?.gate ?? CLOSED_BY_HAND),
      digitalCopies: {
        isWanted: (...document) => fiscal.digitalCopies.isWanted(...document),
        start: (job) => fiscal.digitalCopies.start(job),
        resume: () => fiscal.digitalCopies.resume(),
      },
    },
    deps,
  );
  const fiscal = createFiscalSide(core, () => sheets.printers());
  const sheets = createSheetJobs(core, (printer, data) =>
    fiscal.withDevice(printer.id, () => core.send(printer, data)),
  );
  const drawTicket = createTicketDrawing(core);
  const draw = { order_ticket: drawTicket, course: drawTicket, courtesy_copy: createCopyDrawing(core) };
  const queue = createJobQueue(core, { sheets, fiscal, draw });
  const closure = deps.closureServer ? connectClosure(core, deps.closureServer, { fiscal, held: queue.held }) : null;

  const dayCloseObstacle = (printerId: string) =>
    fiscal.isReady(printerId) ? queue.pauseObstacle((id) => fiscal.mayWaitFor(printerId, id)) : null;

  const stopCorrecting = keepTimesRight(core);
  recoverLedger(core);

  return {
    ledger: createHubLedger(core),
    queue,
    printTicket: createTicketPrinter(core),
    emitReceipt: fiscal.emitReceipt,
    fiscalTrouble() {
      if (closure?.phase() === 'blocked_over') return BLOCKED;
      if (queue.snapshot().paused) return PAUSED;
      const closing = closure?.holdingUp();
      return fiscal.trouble() ?? (closing ? WAITS_FOR_CLOSURE[closing] : null);
    },
    receipts: createReceiptOperations(core, fiscal.withdraw),
    fiscal: fiscal.operations,
    ...fiscal.probes,
    printerReadings: fiscal.printerReadings,
    rtSettingAlerts: fiscal.settingAlerts,
    ...createCopyPrinting(core),
    dayCloseObstacle,
    closure,
    purgeLedger: createLedgerPurge(core),
    stop() {
      stopped = true;
      stopCorrecting();
      sheets.stop();
      fiscal.queue.stop();
      queue.held.release(null);
      wakeAll();
    },
  };
}
