import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { pause } from '../../platform/pause';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { SETTING_KEYS } from '../../store/settings/setting-keys';
import { readSetting } from '../../store/settings/settings';
import {
  isSheetKind,
  isUploadableKind,
  type PrintLedgerEntry,
  type PrintLedgerStatus,
  type SheetJobKind,
} from '../ledger/ledger-entry';
import { ledgerMarkFailed, ledgerMarkQueued, ledgerMarkUrgent } from '../ledger/ledger-moves';
import { ledgerEntry, ledgerQueued, ledgerQueuedFiscal } from '../ledger/ledger-reads';
import { LEDGER_REASON_SERVER_UNCERTAIN } from '../ledger/ledger-reasons';
import { isAgeUnsure } from '../fiscal/job-age';
import type { FiscalSide } from '../stack/fiscal-side';
import { toHubEntry, type HubEntry } from '../stack/hub-entry';
import type { JobHolder } from '../stack/job-holders';
import { noteLedger } from '../stack/note-ledger';
import type { EnqueueOptions, StackCore } from '../stack/stack-core';
import { pauseObstacle } from './day-close-obstacle';
import { createHeldDocuments, type HeldDocuments } from './held-documents';
import type { DrawSheets, SheetJobs } from './sheet-jobs';

export interface QueueSnapshot {
  /** Printers at work. */
  running: number;
  /** Sheets and fiscal documents that wait. */
  pending: number;
  paused: boolean;
  fiscal: {
    waiting: number;
    /** No fiscal printer of this till can be reached. */
    unreachable: boolean;
  };
}

/** Where every job of the ledger goes to be printed. */
export interface JobQueue {
  enqueue: StackCore['enqueue'];
  snapshot(): QueueSnapshot;
  heldUp: SheetJobs['heldUp'];
  /** The guest waits for the receipt. Answers whether it goes before the others now. */
  expedite(id: string, urgentAt: string): boolean;
  pause(): void;
  resume(): void;
  /** Why the day of a printer can't be closed because of a pause; null when it can. `isForIt`: whether it may print the job. */
  pauseObstacle(isForIt: (id: string) => boolean): string | null;
  /** Fiscal documents that wait for the day to be closed. */
  held: Pick<HeldDocuments, 'count' | 'release'>;
}

interface Lanes<Job extends { id: string }> {
  sheets: SheetJobs;
  fiscal: FiscalSide<Job>;
  draw: Partial<Record<SheetJobKind, DrawSheets>>;
}

/** Jobs that don't print by being offered again. */
const SETTLED: Partial<Record<PrintLedgerStatus, string>> = {
  completed: 'stampa: job già completato, non ristampato',
  cleared: 'stampa: job già completato, non ristampato',
  needs_check: 'stampa: job in attesa di verifica, non ri-accodato',
  rerouted: 'stampa: documento passato all’hub, non ri-accodato',
};

const IN_HAND: Record<JobHolder, string> = {
  lane: 'stampa: job già in corsia, non ri-accodato',
  age_check: 'stampa: job già in corsia, non ri-accodato',
  operator: 'stampa: azione in corso sul documento, non accodato',
};

function settledElsewhere({ status, error }: PrintLedgerEntry): string | undefined {
  const isUncertain = status === 'failed' && error === LEDGER_REASON_SERVER_UNCERTAIN;
  return isUncertain ? 'stampa: un’altra RT può averlo già stampato, non ri-accodato' : SETTLED[status];
}

export function createJobQueue<Job extends { id: string }>(
  core: StackCore,
  { sheets, fiscal, draw }: Lanes<Job>,
): JobQueue {
  const { db, locationId, closure, holders, isStopped } = core;
  const held = createHeldDocuments();
  let paused = false;
  /** What the last pause held back, until it is out. */
  let heldBack: readonly string[] = [];

  async function enqueue(entry: HubEntry, { waitForOutcome = true }: EnqueueOptions = {}): Promise<void> {
    const settled = await onceDiskIsWell(() => takeOn(entry));
    if (waitForOutcome) await settled?.outcome;
  }

  /** Answers what is to come of a fiscal document. */
  async function takeOn(entry: HubEntry): Promise<{ outcome: Promise<void> } | void> {
    const { id, kind } = entry;
    const isPrintedAgain = isUploadableKind(kind) && ledgerEntry(db, id)?.status === 'failed';
    // Whoever offers a job may still be in the transaction that records it, and the screen answers the finger first.
    await pause(0);
    const job = ledgerEntry(db, id);
    if (job === null || isStopped()) return;
    const holder = holders.holderOf(id);
    const passedOver = holder ? IN_HAND[holder] : settledElsewhere(job);
    if (passedOver !== undefined) return log.info(passedOver, id);
    if (isUploadableKind(kind) && job.status === 'failed' && !isPrintedAgain) {
      // It failed since it was offered, and it is for somebody to decide what becomes of it.
      return log.info('stampa: documento fallito nel frattempo, non ri-accodato', id);
    }

    if (isUploadableKind(kind)) return printDocument(entry, job);
    const drawSheets = isSheetKind(kind) ? draw[kind] : undefined;
    if (!drawSheets) {
      noteLedger('markFailed', () => ledgerMarkFailed(db, id, `kind di job sconosciuto: ${kind}`));
    } else if (readSetting(db, SETTING_KEYS.routingSyncedAt) === null) {
      log.info('stampa: instradamento non ancora scaricato, foglio lasciato in coda', id);
    } else if (isAgeUnsure(job, core.now())) {
      log.info('stampa: ora non ancora confermata dal server, foglio vecchio lasciato in coda', id);
    } else {
      sheets.print(entry, drawSheets);
    }
  }

  /** Undefined when the document didn't get as far as the queue of the fiscal printers. */
  async function printDocument(entry: HubEntry, { id, status, createdAt }: PrintLedgerEntry) {
    if (status === 'failed') noteLedger('markQueued', () => ledgerMarkQueued(db, id));
    if (paused) return;
    const admitted = fiscal.admitFiscalJob(entry);
    const job = admitted === 'check_with_server' ? await fiscal.checkOldFiscalJob(entry) : admitted;
    if (job === null || holders.holderOf(id) !== null) return;
    // A disk that fails here is asked again, as long as nobody has the document in hand.
    const mayPrint = closure.mayAdmit(createdAt);
    const hold = holders.take(id, 'lane');
    // Wrapped, or awaiting this function would await the paper.
    const printed = mayPrint ? fiscal.queue.enqueue(job) : printOnceReleased(job, createdAt);
    return { outcome: printed.finally(() => holders.release(hold)) };
  }

  async function printOnceReleased(job: Job, createdAt: string): Promise<void> {
    await held.untilReleased(createdAt);
    if (isStopped()) return;
    const urgentAt = await onceDiskIsWell(() => ledgerEntry(db, job.id)?.urgentAt);
    const printed = fiscal.queue.enqueue(job);
    if (urgentAt) fiscal.queue.expedite(job.id, urgentAt);
    await printed;
  }

  const isOutside = (id: string) => !holders.isOnItsWay(id);

  function offer(job: PrintLedgerEntry): void {
    enqueue(toHubEntry(job), { waitForOutcome: false }).catch((error) =>
      log.error('stampa fiscale: ripresa non riuscita', messageOf(error)),
    );
  }

  return {
    enqueue,
    held,
    heldUp: sheets.heldUp,
    snapshot() {
      const [tickets, documents] = [sheets.status(), fiscal.queue.status()];
      const waiting = documents.pending + held.count() + ledgerQueuedFiscal(db, locationId).filter(isOutside).length;
      return {
        running: tickets.running + documents.running,
        pending: tickets.pending + waiting,
        paused,
        fiscal: { waiting, unreachable: fiscal.isUnreachable() },
      };
    },
    expedite(id, urgentAt) {
      if (!noteLedger('markUrgent', () => ledgerMarkUrgent(db, id, urgentAt))) return false;
      const job = ledgerEntry(db, id);
      fiscal.queue.expedite(id, job?.urgentAt ?? urgentAt);
      if (job?.status === 'queued' && !holders.isOnItsWay(id)) offer(job);
      return true;
    },
    pause() {
      paused = true;
      sheets.pause();
      fiscal.queue.pause();
    },
    pauseObstacle(isForIt) {
      const waiting = ledgerQueuedFiscal(db, locationId);
      if (!paused)
        heldBack = heldBack.filter((id) => waiting.includes(id) || ledgerEntry(db, id)?.status === 'printing');
      return pauseObstacle({ held: (paused ? waiting : heldBack).filter(isForIt).length, paused });
    },
    resume() {
      if (paused) heldBack = ledgerQueuedFiscal(db, locationId);
      paused = false;
      sheets.resume();
      fiscal.queue.resume();
      ledgerQueued(db)
        .filter(({ kind }) => isUploadableKind(kind))
        .forEach(offer);
    },
  };
}
