import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import {
  ledgerMarkCompleted,
  ledgerMarkFailed,
  ledgerMarkNeedsCheck,
  ledgerMarkPrinting,
  ledgerMarkRetrying,
} from '../ledger/ledger-moves';
import { ledgerEntry } from '../ledger/ledger-reads';
import { LEDGER_REASON_NO_PRINTER, LEDGER_REASON_TOO_OLD } from '../ledger/ledger-reasons';
import { DiskError } from '../../store/db/disk-error';
import { readPrinters } from '../../store/catalogue/readers/printers';
import { isHouseTimeSure } from '../../store/server-clock';
import { isJobTooOld } from '../fiscal/job-age';
import type { HubEntry } from '../stack/hub-entry';
import type { JobHold } from '../stack/job-holders';
import { noteLedger, unlessSettled } from '../stack/note-ledger';
import type { StackCore } from '../stack/stack-core';
import type { DeviceJob, DeviceJobQueue } from './device-job';
import { createPrintQueue, type DeviceQueueEvent, type PrinterLaneView, type PrintQueue } from './print-queue';
import { forgetPrintedSheets, nameSheets, notePrintedSheet, printedSheets } from './printed-sheets';

/** What became of drawing a job. */
export type DrawnSheets =
  | { status: 'refused'; reason: string }
  /** `unaddressable` counts lines whose printer the till doesn't know. */
  | { status: 'queued'; unaddressable: number };

export type DrawSheets = (queue: DeviceJobQueue, entry: HubEntry) => DrawnSheets;

export interface PrinterLane extends PrinterLaneView {
  /** When its printer was last heard of. */
  lastEventAt: string | null;
}

export interface SheetJobs extends Omit<PrintQueue, 'enqueue' | 'printers'> {
  printers(): PrinterLane[];
  print(entry: HubEntry, draw: DrawSheets): void;
}

/** What is known of the sheets of one job. */
interface Outcome {
  printed: number;
  /** Why some of it certainly isn't on paper. */
  failure: string | null;
  /** A printer took a sheet, twice, and never said that it came out. */
  unconfirmed?: boolean;
}

interface Tally extends Outcome {
  names: ReadonlyMap<DeviceJob, string>;
  remaining: number;
  hold: JobHold;
}

/** Prints what is no fiscal document, and tells the ledger of a job what became of its sheets. */
export function createSheetJobs(core: StackCore, send: StackCore['send']): SheetJobs {
  const { db, holders } = core;
  const tallies = new Map<string, Tally>();
  const lastEvents = new Map<string, string>();
  const startedAt = core.now().toISOString();
  const { enqueue, ...queue } = createPrintQueue({
    // A sheet may have waited while its printer got another address, or was taken away.
    async send(job, mayBeOnPaper) {
      if (isForgotten(job)) return { ok: false, reason: LEDGER_REASON_TOO_OLD };
      const printer = readPrinters(db, core.locationId).find(({ id }) => id === job.printer.id);
      if (!printer) return { ok: false, reason: LEDGER_REASON_NO_PRINTER };
      const data = job.draw(mayBeOnPaper);
      return data ? send(printer, data) : { ok: true };
    },
    sleep: core.sleep,
    onEvent,
  });

  /** A printer that was off at lunch must not bring the dishes of lunch when it is switched on for dinner. */
  function isForgotten({ ledgerId }: DeviceJob): boolean {
    const job = ledgerId === null ? null : ledgerEntry(db, ledgerId);
    if (!job) return false;
    const askedAt = job.admittedAt ?? job.jobAt;
    // Until the cloud tells the time, only what has passed since the start is certain.
    return isJobTooOld(isHouseTimeSure() || askedAt > startedAt ? askedAt : startedAt, core.now());
  }

  function print(entry: HubEntry, draw: DrawSheets): void {
    const { id } = entry;
    const jobs: DeviceJob[] = [];
    let drawn: DrawnSheets;
    try {
      drawn = draw({ enqueue: (job) => void jobs.push(job) }, entry);
    } catch (error) {
      if (error instanceof DiskError) throw error;
      log.error('stampa: foglio non costruito', id, messageOf(error));
      drawn = { status: 'refused', reason: messageOf(error) };
    }
    const onPaper = printedSheets(db, id);
    const printed = onPaper.length;
    if (drawn.status === 'refused') return settle(id, { printed, failure: drawn.reason });

    const names = nameSheets(jobs);
    const left = jobs.filter((job) => !onPaper.includes(names.get(job)));
    const failure = drawn.unaddressable > 0 ? LEDGER_REASON_NO_PRINTER : null;
    if (left.length === 0) return settle(id, { printed, failure });
    tallies.set(id, { printed, failure, names, remaining: left.length, hold: holders.take(id, 'lane') });
    left.forEach(enqueue);
  }

  function onEvent(event: DeviceQueueEvent): void {
    const { job } = event;
    if (event.type !== 'started') lastEvents.set(job.printer.id, core.now().toISOString());
    const id = job.ledgerId;
    const tally = id === null ? undefined : tallies.get(id);
    if (id === null || !tally) return;
    switch (event.type) {
      case 'started':
        return noteLedger('markPrinting', () => ledgerMarkPrinting(db, id, job.printer.id));
      case 'retrying':
        return noteLedger('markRetrying', () => ledgerMarkRetrying(db, id, event.reason));
      case 'completed':
        tally.printed++;
        break;
      case 'failed':
        if (event.reason === 'sent_unconfirmed') tally.unconfirmed = true;
        else tally.failure = event.reason;
    }
    tally.remaining--;
    const isWhole = tally.remaining === 0 && tally.failure === null && !tally.unconfirmed;
    if (event.type === 'completed' && !isWhole) {
      noteLedger('printedSheet', () => notePrintedSheet(db, id, tally.names.get(job)!));
    }
    if (tally.remaining > 0) return;
    tallies.delete(id);
    holders.release(tally.hold);
    settle(id, tally);
  }

  /** Not before the last sheet: a till that goes dark takes up again only what hasn't ended. */
  function settle(id: string, { printed, failure, unconfirmed }: Outcome): void {
    const needsCheck = (why: string) => noteLedger('markNeedsCheck', () => ledgerMarkNeedsCheck(db, id, why));
    if (unconfirmed) needsCheck('la stampante non ha confermato il foglio: controlla se è uscito');
    else if (failure === null) complete(id);
    else if (printed > 0) needsCheck(`uscito a metà: ${printed} fogli su carta, gli altri no`);
    else noteLedger('markFailed', () => ledgerMarkFailed(db, id, failure));
  }

  const complete = (id: string) =>
    noteLedger('markCompleted', () =>
      db.transaction(() => {
        forgetPrintedSheets(db, id);
        unlessSettled('markCompleted', () => ledgerMarkCompleted(db, id));
      }),
    );

  return {
    ...queue,
    print,
    printers: () => queue.printers().map((lane) => ({ ...lane, lastEventAt: lastEvents.get(lane.printerId) ?? null })),
  };
}
