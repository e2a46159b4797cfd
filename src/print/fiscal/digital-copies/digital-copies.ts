import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { expectsDigitalCopy } from '../../../printers/fiscal/capabilities';
import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';
import { voidRefOf, type VoidRef } from '../../../printers/fiscal/documents/void-ref';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { DigitalCopyResult } from '../../../printers/fiscal/readings/digital-receipts';
import { isUploadableKind, type PrintLedgerEntry } from '../../ledger/ledger-entry';
import {
  ledgerDigitalCopiesPending,
  ledgerDigitalCopyFailures,
  type PendingDigitalCopy,
} from '../../ledger/ledger-reads';
import { isHouseTimeSure } from '../../../store/server-clock';
import type { StackCore } from '../../stack/stack-core';
import { jobLocationOf } from '../job-location';
import type { DeviceTurns } from '../printers/device-turns';
import type { PrinterReadings } from '../printers/printer-readings';
import { fiscalPrinterConfig } from '../printers/own-printers';
import { DIGITAL_COPY_TO_SEND_WINDOW_MS, runDigitalCopyCollection, runDigitalCopyToSendCheck } from './collect-copy';
import { digitalCopyMayWaitToSend, digitalCopyScheduleOf, resumePlan } from './copy-schedule';
import { giveUpDigitalCopy, type CopySubject } from './settle-copy';

const BUSY_PRINTER_WAIT_MS = 1000;
const BUSY_PRINTER_WAITS = 30;
export const DIGITAL_COPY_ALERT_WINDOW_MS = 24 * 60 * 60_000;

const PRINTER_GONE = 'la RT che ha lo scontrino non è più fra le stampanti: la copia digitale non si può chiedere';
const MISSING_NUMBERS =
  'la RT non ha restituito i numeri del documento: la copia digitale non si può chiedere' as const;

/** The copies that never came, newest first, for as long as somebody may still do something about them. */
export const recentDigitalCopyFailures = (db: StackCore['db'], now: Date) =>
  ledgerDigitalCopyFailures(db, new Date(now.getTime() - DIGITAL_COPY_ALERT_WINDOW_MS).toISOString());

interface Printers {
  turns: DeviceTurns;
  readings: Pick<PrinterReadings, 'readingOf'>;
  /** What each printer was last seen doing. */
  modeOf(printerId: string): 'digital' | 'paper' | null;
}

/** Fetches the digital copies of the documents that this till's printers issue, and hands them to the cloud. */
export function createDigitalCopies(core: StackCore, { turns, readings, modeOf }: Printers) {
  const { db, now, sleep, kick, isStopped } = core;
  const collecting = new Set<string>();
  const checking = new Set<string>();

  function configOf(printerId: string | null): FiscalPrinterConfig | null {
    const printer = printerId === null ? null : fiscalPrinterConfig(core, printerId);
    return printer?.ok ? printer.config : null;
  }

  /** Whether it has answered, and not fallen silent since. */
  const isReachable = (printerId: string) => readings.readingOf(printerId)?.reachable === true;

  function isWanted({ kind, printerId }: PrintLedgerEntry, { ereceipt }: Pick<FiscalResult, 'ereceipt'>): boolean {
    const config = configOf(printerId);
    if (!isUploadableKind(kind) || !config || ereceipt?.applied === false) return false;
    return expectsDigitalCopy(config, modeOf(config.id));
  }

  async function ask(job: PrintLedgerEntry): Promise<DigitalCopyResult> {
    const document = voidRefOf(job);
    return document ? askPrinter(job.printerId!, document) : { kind: 'failed', reason: MISSING_NUMBERS };
  }

  /** Guests who wait for paper go first. */
  async function askPrinter(printerId: string, document: VoidRef): Promise<DigitalCopyResult> {
    for (let waits = 0; waits < BUSY_PRINTER_WAITS && turns.isBusy(printerId); waits++) {
      await sleep(BUSY_PRINTER_WAIT_MS);
      if (isStopped()) return { kind: 'not_ready' };
    }
    const printer = fiscalPrinterConfig(core, printerId);
    if (!printer.ok) throw new Error(printer.reason);
    const { config } = printer;
    const adapter = core.createAdapter(config.vendor, config.connection);
    if (!adapter.collectDigitalCopy) {
      return { kind: 'failed', reason: `«${config.name}»: questa stampante non consegna la copia digitale` };
    }
    const collect = async () => {
      try {
        return await adapter.collectDigitalCopy!(document, config);
      } finally {
        await adapter
          .disconnect()
          .catch((error) => log.warn('copia digitale: chiusura non riuscita', messageOf(error)));
      }
    };
    return turns.withDevice(printerId, collect, 'collection');
  }

  function start(job: PrintLedgerEntry, from?: { attempt: number; waitMs: number }): void {
    const { id, printerId } = job;
    const subject = subjectOf(job);
    if (!subject || printerId === null || collecting.has(id)) return;
    collecting.add(id);
    const schedule = digitalCopyScheduleOf(configOf(printerId)?.vendor ?? null);
    const { attempt, waitMs } = from ?? { attempt: 0, waitMs: schedule.firstDelayMs };
    const its = { subject, ask: () => ask(job), isReachable: () => isReachable(printerId) };
    runDigitalCopyCollection(core, { ...its, schedule, attempt, waitMs })
      .then((isSettled) => isSettled && kick())
      .catch((error) => log.error('copia digitale: raccolta interrotta', id, messageOf(error)))
      .finally(() => collecting.delete(id));
  }

  function subjectOf({ kind, subjectId, payload }: PrintLedgerEntry): CopySubject | null {
    if (!isUploadableKind(kind)) return null;
    return { kind, subjectId, locationId: jobLocationOf(payload) ?? core.locationId };
  }

  /** Takes up what nobody collects any more. */
  function resume(): void {
    try {
      ledgerDigitalCopiesPending(db)
        .filter(({ entry }) => !collecting.has(entry.id))
        .forEach(resumeOne);
    } catch (error) {
      log.error('copia digitale: ripresa delle raccolte non riuscita', messageOf(error));
    }
  }

  function resumeOne({ entry: job, pendingSince }: PendingDigitalCopy): void {
    const subject = subjectOf(job);
    if (!subject) return;
    const config = configOf(job.printerId);
    const schedule = digitalCopyScheduleOf(config?.vendor ?? null);
    const elapsedMs = now().getTime() - Date.parse(pendingSince);
    const plan = resumePlan(schedule, elapsedMs);
    if (plan.kind === 'resume') {
      log.info('copia digitale: raccolta ripresa dopo il riavvio', job.id, plan.attempt);
      return start(job, plan);
    }
    if (!isHouseTimeSure()) return;
    if (!config) {
      if (giveUpDigitalCopy(db, subject, PRINTER_GONE, now().toISOString(), true)) kick();
      return;
    }
    // It may have been off all night with the copy in its memory: it's asked once more when it answers.
    if (!isReachable(config.id)) return;
    if (!digitalCopyMayWaitToSend(config.vendor)) start(job, { attempt: schedule.retryDelaysMs.length, waitMs: 0 });
    else if (elapsedMs >= DIGITAL_COPY_TO_SEND_WINDOW_MS) void recheckToSend(config);
  }

  /** The printer works: it may have sent meanwhile what it had to keep. */
  async function recheckToSend({ id: printerId, vendor }: FiscalPrinterConfig): Promise<void> {
    if (isStopped() || !digitalCopyMayWaitToSend(vendor) || checking.has(printerId)) return;
    checking.add(printerId);
    try {
      const copies = ledgerDigitalCopiesPending(db).flatMap(({ entry: job, pendingSince }) => {
        const subject = job.printerId === printerId && !collecting.has(job.id) ? subjectOf(job) : null;
        return subject ? [{ subject, pendingSince, ask: () => ask(job) }] : [];
      });
      if ((await runDigitalCopyToSendCheck(core, copies)) > 0) kick();
    } catch (error) {
      log.error('copia digitale: controllo col documento non riuscito', printerId, messageOf(error));
    } finally {
      checking.delete(printerId);
    }
  }

  return { isWanted, start, resume, recheckToSend };
}
