import type { LocalDb } from '../../store/local-db';
import type { TicketPrinter } from '../../sync/gestures/kitchen/ticket-printer';
import { createJobQueue, type JobQueue } from '../device-queue/job-queue';
import { createSheetJobs } from '../device-queue/sheet-jobs';
import { createFiscalSide, type FiscalPrinting } from '../fiscal/create-fiscal-side';
import { createReceiptOperations, type ReceiptOperations } from '../receipts/receipt-operations';
import type { CopyPrinting } from '../sheets/copy-printing';
import { createCopyDrawing, createCopyPrinting } from './courtesy-copies';
import { createHubLedger, type HubLedger } from './hub-ledger';
import { createTicketDrawing, createTicketPrinter } from './kitchen-sheets';
import type { PrintStackDeps } from './print-stack-deps';
import { createLedgerPurge } from './purge-ledger';
import { recoverLedger } from './recover-ledger';
import { createSleeper } from './sleeper';
import { createStackCore } from './stack-core';

/** Everything between a gesture and the paper, for one till of one location. */
export interface PrintStack extends CopyPrinting {
  ledger: HubLedger;
  queue: JobQueue;
  printTicket: TicketPrinter;
  emitReceipt: FiscalPrinting['emitReceipt'];
  fiscalTrouble: FiscalPrinting['trouble'];
  /** What the operator can do about a fiscal document that didn't print. The cloud is asked first. */
  receipts: ReceiptOperations;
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
    { db, locationId, terminalId, sleep, isStopped: () => stopped, enqueue: (...job) => queue.enqueue(...job) },
    deps,
  );
  const fiscal = createFiscalSide(core);
  const sheets = createSheetJobs(core, (printer, data) =>
    fiscal.withDevice(printer.id, () => core.send(printer, data)),
  );
  const drawTicket = createTicketDrawing(core);
  const draw = { order_ticket: drawTicket, course: drawTicket, courtesy_copy: createCopyDrawing(core) };
  const queue = createJobQueue(core, { sheets, fiscal, draw });

  recoverLedger(core);

  return {
    ledger: createHubLedger(core),
    queue,
    printTicket: createTicketPrinter(core),
    emitReceipt: fiscal.emitReceipt,
    fiscalTrouble: fiscal.trouble,
    receipts: createReceiptOperations(core, fiscal.withdraw),
    ...createCopyPrinting(core),
    purgeLedger: createLedgerPurge(core),
    stop() {
      stopped = true;
      sheets.stop();
      fiscal.queue.stop();
      wakeAll();
    },
  };
}
