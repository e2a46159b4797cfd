import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { RtCounters } from '../../../printers/fiscal/readings/records';
import { ledgerEntry } from '../../ledger/ledger-reads';
import type { StackCore } from '../../stack/stack-core';
import { closeNeedsCheckAsEmitted, requeueNeedsCheck } from '../run/settle-by-counters';
import { fiscalDateOfReading, quickVerdict } from './quick-verdict';

/** How long a slow receipt may still take to come out after the printer answers again. */
const SECOND_READING_DELAY_MS = 5000;

const NOT_EMITTED = 'non uscito secondo i contatori dopo il riavvio: torna in coda';

interface Doubt {
  jobId: string;
  amountCents: number;
  base: RtCounters;
}

export type QuickChecks = ReturnType<typeof createQuickChecks>;

/**
 * The first receipt after a restart is the one most likely to get lost. The printer's counters from before it tell, with
 * the next document, whether it came out, so that nobody has to look.
 */
export function createQuickChecks(core: StackCore) {
  const { db, sleep, isStopped } = core;
  const afterRestart = new Map<string, RtCounters>();
  const doubts = new Map<string, Doubt>();

  /** Null when somebody has decided about the document, and when it went to another printer since. */
  function openDoubt(printerId: string) {
    const doubt = doubts.get(printerId);
    const job = doubt && ledgerEntry(db, doubt.jobId);
    return job?.status === 'needs_check' && job.printerId === printerId ? { ...doubt!, job } : null;
  }

  async function settle(adapter: FiscalAdapter, printerId: string): Promise<void> {
    const open = openDoubt(printerId);
    if (!open) return void doubts.delete(printerId);
    if (!adapter.readCounters) return;
    let counters: RtCounters;
    try {
      counters = await adapter.readCounters();
      if (quickVerdict(open.base, counters, open.amountCents) === 'not_emitted') {
        await sleep(SECOND_READING_DELAY_MS);
        // Woken before its time: the receipt may still come out.
        if (isStopped()) return;
        counters = await adapter.readCounters();
      }
    } catch (error) {
      doubts.delete(printerId);
      log.info('rilettura veloce: contatori non letti, decide la quadratura', printerId, messageOf(error));
      return;
    }
    const doubt = openDoubt(printerId);
    doubts.delete(printerId);
    if (!doubt) return log.info('rilettura veloce: documento già deciso durante la lettura', printerId);
    const { job, base, amountCents } = doubt;
    const verdict = quickVerdict(base, counters, amountCents);
    log.info('rilettura veloce dopo il riavvio', job.id, printerId, { esito: verdict });
    if (verdict === 'not_emitted') requeueNeedsCheck(core, job, NOT_EMITTED);
    const printerSerialNumber = counters.serialNumber;
    if (verdict === 'emitted' && printerSerialNumber) {
      closeNeedsCheckAsEmitted(core, job, {
        fiscalNumber: String(counters.lastDoc),
        zRepNumber: String(counters.zNumber),
        fiscalDate: fiscalDateOfReading(counters) ?? undefined,
        printerSerialNumber,
      });
    }
  }

  return {
    /** Before the printer prints anything else. Never fails. */
    settle,

    async noteRestart(adapter: FiscalAdapter, printerId: string): Promise<void> {
      afterRestart.delete(printerId);
      try {
        const counters = await adapter.readCounters?.();
        if (counters) afterRestart.set(printerId, counters);
      } catch (error) {
        log.info('riavvio RT: contatori non letti, niente rilettura veloce', printerId, messageOf(error));
      }
    },

    /** The counters from right before the next document, when it is the first one after a restart. */
    takeBase(printerId: string): RtCounters | null {
      const base = afterRestart.get(printerId) ?? null;
      afterRestart.delete(printerId);
      return base;
    },

    /** The printer took the receipt and never answered. */
    doubt(printerId: string, jobId: string, base: RtCounters): void {
      const amountCents = ledgerEntry(db, jobId)?.amountCents ?? null;
      if (amountCents !== null) doubts.set(printerId, { jobId, amountCents, base });
    },
  };
}
