import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';
import { buildReceiptDocument } from '../../../printers/fiscal/documents/receipt-document';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { RtCounters } from '../../../printers/fiscal/readings/records';
import { RtUnreachableError } from '../../../printers/fiscal/rt-unreachable-error';
import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import { ledgerMarkBackToQueue, ledgerMarkPrinting, ledgerSetAmountIfUnknown } from '../../ledger/ledger-moves';
import { ledgerEntry } from '../../ledger/ledger-reads';
import { LEDGER_REASON_LOTTERY_REFUSED } from '../../ledger/ledger-reasons';
import { completeLedgerEntry } from '../../stack/complete-ledger-entry';
import { noteLedger, unlessSettled } from '../../stack/note-ledger';
import type { StackCore } from '../../stack/stack-core';
import { enqueueSentToPrinterReport, PRINT_FAILURE_REASON } from '../delivery-reports';
import type { FiscalJob } from '../fiscal-job';
import { notReadyText } from '../../texts/health-text';
import { fiscalPrinterConfig } from '../printers/own-printers';
import type { WithAdapter } from '../printers/printer-connection';
import type { PrinterReadings } from '../printers/printer-readings';
import type { DigitalReceiptSetting } from '../operations/digital-receipt-setting';
import type { QuickChecks } from '../restarts/quick-checks';
import { FISCAL_RUN_DONE, type FiscalRunResult, type UnfinishedRun } from '../queue/run-result';
import { recordFiscalFailure, type FiscalFailure } from '../record-failure';
import { askAfterRefusal, type PrinterAfterRefusal } from './after-refusal';
import { hasItsVoid, type AlreadyVoided } from './already-voided';
import { MAX_AUTO_REQUEUES, refusedDocumentOutcome, refusedDocumentReason } from './refused-document';

const { noAnswerAfterSend, notPrintable, printerRefused } = PRINT_FAILURE_REASON;

interface PrinterAnswer {
  result: FiscalResult;
  /** Null for a document that came out. */
  refusal: PrinterAfterRefusal | null;
}

interface RefusedSend {
  result: FiscalResult;
  refusal: PrinterAfterRefusal;
  wasSentBefore: boolean;
  /** How often it has gone back to the queue. */
  requeuesSoFar: number;
}

interface Printers {
  readings: PrinterReadings;
  withAdapter: WithAdapter;
  setting: Pick<DigitalReceiptSetting, 'noteDocument'>;
  quickChecks: Pick<QuickChecks, 'settle' | 'takeBase' | 'doubt'>;
  alreadyVoided: AlreadyVoided;
  /** A document has come out. */
  onPrinted(config: FiscalPrinterConfig, tookMs: number): void;
}

type PrintStep = { ok: true; print(adapter: FiscalAdapter): Promise<FiscalResult> } | { ok: false; reason: string };

/**
 * Prints one document on one printer, once. From the moment the ledger says "printing" it may be on paper: only the
 * printer's own word, or the certainty that nothing left the till, lets it print again.
 */
export function createFiscalRun(core: StackCore, printers: Printers) {
  const { db, locationId, now, kick, isStopped } = core;
  const { readings, withAdapter, setting, quickChecks, alreadyVoided, onPrinted } = printers;

  async function runFiscalJob(job: FiscalJob, printerId: string): Promise<FiscalRunResult> {
    const known = await onceDiskIsWell(() => ({
      printer: fiscalPrinterConfig(core, printerId),
      entry: ledgerEntry(db, job.id),
    }));
    if (isStopped()) return FISCAL_RUN_DONE;
    const { printer, entry } = known;
    if (!printer.ok) return { status: 'not_started', reason: printer.reason };
    const { config } = printer;
    const step = printStepOf(job, config);
    if (!step.ok) return { status: 'not_started', reason: step.reason };

    const wasSentBefore = Boolean(entry?.sentAt);
    const requeuesSoFar = entry?.attempts ?? 0;
    let sentAt: number | null = null;
    let base: RtCounters | null = null;
    let answer: PrinterAnswer | null;
    try {
      answer = await withAdapter(printerId, async (adapter) => {
        await quickChecks.settle(adapter, printerId);
        if (!(await markSent(job, printerId))) return null;
        sentAt = steadyNow();
        base = quickChecks.takeBase(printerId);
        const result = await step.print(adapter);
        const refusal = result.success ? null : await askAfterRefusal(core, adapter, config);
        if (refusal) readings.noteRefusal(printerId, refusal.answer ?? undefined);
        return { result, refusal };
      });
    } catch (error) {
      if (sentAt === null) return { status: 'offline', reason: messageOf(error) };
      return unanswered(job, printerId, error, { countersBefore: base, requeuesSoFar });
    }
    if (!answer) return FISCAL_RUN_DONE;
    const { result, refusal } = answer;
    if (result.ereceipt) setting.noteDocument(config, result.ereceipt);
    if (refusal) return refused(job, config, { result, refusal, wasSentBefore, requeuesSoFar });
    printed(job, result);
    onPrinted(config, steadyNow() - sentAt!);
    return FISCAL_RUN_DONE;
  }

  /** False when somebody settled the document while it waited: nothing may leave then, nor before this is written. */
  async function markSent(job: FiscalJob, printerId: string): Promise<boolean> {
    const mark = () =>
      db.transaction(() => {
        ledgerMarkPrinting(db, job.id, printerId);
        return enqueueSentToPrinterReport(db, job, locationId, printerId, now().toISOString());
      });
    const isMarked = await onceDiskIsWell(() => !isStopped() && unlessSettled('markPrinting', mark));
    if (isMarked) kick();
    return isMarked === true;
  }

  function printed({ id, kind }: FiscalJob, result: FiscalResult): void {
    const { amountCents } = result;
    if (kind === 'void' && amountCents !== undefined) {
      noteLedger('setAmountIfUnknown', () => ledgerSetAmountIfUnknown(db, id, Math.abs(amountCents)));
    }
    completeLedgerEntry(core, id, result);
  }

  function unanswered(
    job: FiscalJob,
    printerId: string,
    error: unknown,
    { countersBefore, requeuesSoFar }: { countersBefore: RtCounters | null; requeuesSoFar: number },
  ): FiscalRunResult {
    const detail = messageOf(error);
    if (error instanceof RtUnreachableError && error.neverSent) {
      return neverLeft(job, printerId, requeuesSoFar, { status: 'offline', reason: detail });
    }
    if (countersBefore && job.kind === 'receipt') quickChecks.doubt(printerId, job.id, countersBefore);
    return fail(job, { failure: 'uncertain', reason: noAnswerAfterSend, detail, printerId, error: detail });
  }

  function refused(
    job: FiscalJob,
    { id: printerId, vendor }: FiscalPrinterConfig,
    {
      result: { error, neverSent, lotteryRefused },
      refusal: { check, health, answer },
      wasSentBefore,
      requeuesSoFar,
    }: RefusedSend,
  ): FiscalRunResult {
    const voided = alreadyVoided.numbersOf(job, { printerId, vendor, error, requeuesSoFar });
    if (voided) {
      completeLedgerEntry(core, job.id, voided);
      return FISCAL_RUN_DONE;
    }
    const sentence = error ?? 'la stampante fiscale ha rifiutato il documento';
    if (neverSent) return neverLeft(job, printerId, requeuesSoFar, { status: 'not_ready', reason: sentence });

    const report = { reason: printerRefused, printerId };
    if (wasSentBefore && hasItsVoid(job, error)) {
      // Somebody saw no paper and had it printed again, but the printer had made it the first time.
      const detail = `${sentence} — leggi sulla RT il numero dell’annullo`;
      return fail(job, { ...report, failure: 'uncertain', detail, error: detail, needsCheckCause: printerRefused });
    }
    switch (refusedDocumentOutcome({ check, health, requeuesSoFar })) {
      case 'requeue':
        return backToQueue(job, { status: 'not_ready', reason: notReadyText(answer!.health, answer!.detail) });
      case 'needs_check': {
        const detail = refusedDocumentReason(error, check, health);
        return fail(job, { ...report, failure: 'uncertain', detail, error: detail, needsCheckCause: printerRefused });
      }
      case 'failed': {
        const text = 'stampa fiscale: rifiutato con la RT non pronta troppe volte, non torna più in coda';
        if (health === 'not_ready') log.warn(text, job.id, printerId);
        const playsLottery = job.kind === 'receipt' && Boolean(job.document.lotteryCode);
        const why = (lotteryRefused ?? playsLottery) ? LEDGER_REASON_LOTTERY_REFUSED : sentence;
        return fail(job, { ...report, failure: 'refused', detail: error, error: why });
      }
    }
  }

  /** Certainly not on paper, so it may try again by itself, but not for ever. */
  function neverLeft(job: FiscalJob, printerId: string, requeuesSoFar: number, result: UnfinishedRun): FiscalRunResult {
    if (requeuesSoFar < MAX_AUTO_REQUEUES) return backToQueue(job, result);
    const { reason: detail } = result;
    return fail(job, { failure: 'refused', reason: notPrintable, detail, printerId, error: detail });
  }

  function fail(job: FiscalJob, failure: FiscalFailure): FiscalRunResult {
    recordFiscalFailure(core, job, failure);
    return FISCAL_RUN_DONE;
  }

  function backToQueue({ id }: FiscalJob, result: UnfinishedRun): FiscalRunResult {
    noteLedger('markBackToQueue', () => ledgerMarkBackToQueue(db, id, result.reason));
    return result;
  }

  return runFiscalJob;
}

/** A document that can't be put together for this printer may still suit another. */
function printStepOf(job: FiscalJob, config: FiscalPrinterConfig): PrintStep {
  if (job.kind === 'void') return { ok: true, print: (adapter) => adapter.printVoid(job.ref) };
  try {
    const built = buildReceiptDocument(job.document, config);
    return built.ok ? { ok: true, print: (adapter) => adapter.printReceipt(built.document) } : built;
  } catch (error) {
    return { ok: false, reason: messageOf(error) };
  }
}
