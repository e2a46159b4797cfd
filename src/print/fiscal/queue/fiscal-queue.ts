import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalJob } from '../fiscal-job';
import { FISCAL_RUN_DONE, type FiscalRunResult, type UnfinishedRun } from './run-result';

/** The printers that the till could use now. */
export interface UsableNow {
  all: readonly string[];
  /** Those that may print the document, the preferred one first. */
  of(job: FiscalJob): readonly string[];
}

export interface FiscalQueueDeps {
  /** While it fails, everything waits, and it is asked again. */
  printers(): UsableNow;
  isReachable(printerId: string): boolean;
  isBusy(printerId: string): boolean;
  /** Whether the printer is among those opened for the day; when absent, all are. */
  mayUse?(printerId: string): boolean;
  /** Whether it could be opened; when absent, whether it is reachable. */
  isOpenable?(printerId: string): boolean;
  run(job: FiscalJob, printerId: string): Promise<FiscalRunResult>;
  /** The document goes back to its place. */
  onPutBack(job: FiscalJob, printerId: string, result: UnfinishedRun): void;
  /** No printer is left for the document. `lastReason` is null when none has tried. */
  onGiveUp(job: FiscalJob, lastReason: string | null): void;
  onDrained?(): void;
}

export interface FiscalQueue {
  /** Completes when the document is settled, printed or not. One that is here already completes at once. */
  enqueue(job: FiscalJob): Promise<void>;
  /** The printer was heard of: what it had turned away may go there again. */
  wake(printerId: string): void;
  /** Answers whether the document still waits. */
  expedite(jobId: string, at: string): boolean;
  /** Something has changed about the printers. */
  retry(): void;
  /** Takes out a document that still waits; answers whether it did. */
  withdraw(jobId: string): boolean;
  pause(): void;
  resume(): void;
  /** For good. Documents at a printer come out; the others are left to whoever has their job. */
  stop(): void;
  status(): { running: number; pending: number; paused: boolean };
  pendingWhere(test: (job: FiscalJob) => boolean): number;
  /** Whether the printer has a document in hand. */
  isRunning(printerId: string): boolean;
  /** Moves whenever documents come or go. */
  revision(): number;
  /** The printers that would have to be opened for the first documents to print. */
  stranded(): Set<string>;
}

interface Entry {
  job: FiscalJob;
  /** In order of arrival. Kept when the document goes back into the queue. */
  seq: number;
  urgentAt: string | null;
  /** Printers that can't print it. */
  refused: Set<string>;
  /** Printers that turned it away and haven't been heard of since. */
  silent: Set<string>;
  lastReason: string | null;
  settle(): void;
}

const STRANDED_SCAN_LIMIT = 10;
/** A disk that is full or busy may be read again by then. */
const READ_AGAIN_MS = 1000;
const AFTER_ALL_URGENT = '~';

const inOrder = (a: Entry, b: Entry) => {
  const [urgentA, urgentB] = [a.urgentAt ?? AFTER_ALL_URGENT, b.urgentAt ?? AFTER_ALL_URGENT];
  return urgentA === urgentB ? a.seq - b.seq : urgentA < urgentB ? -1 : 1;
};

/** Hands each document to the first of its printers that is free: urgent ones first, the others as they came. */
export function createFiscalQueue(deps: FiscalQueueDeps): FiscalQueue {
  const { isReachable, isBusy, mayUse = () => true, isOpenable = isReachable } = deps;
  const known = new Map<string, Entry>();
  const running = new Set<string>();
  let pending: Entry[] = [];
  let arrivals = 0;
  let revision = 0;
  let paused = false;
  let stopped = false;
  let isDispatching = false;
  let isAskedAgain = false;

  function setPending(entries: Entry[]): void {
    pending = entries;
    revision++;
  }

  const putInPlace = (entry: Entry) => setPending([...pending, entry].sort(inOrder));
  const takeOut = (entry: Entry) => setPending(pending.filter((other) => other !== entry));

  function settle(entry: Entry): void {
    known.delete(entry.job.id);
    entry.settle();
  }

  /** A listener that fails holds up no document. */
  function tell(name: string, listener: () => void): void {
    try {
      listener();
    } catch (error) {
      log.error('coda fiscale: callback in errore', name, messageOf(error));
    }
  }

  const candidatesOf = ({ job, refused }: Entry, usable: UsableNow) => usable.of(job).filter((id) => !refused.has(id));
  const isFree = (printerId: string) => !running.has(printerId) && isReachable(printerId) && !isBusy(printerId);

  /** Whatever a round sets off may ask for another: it comes after this one, never inside it. */
  function dispatch(): void {
    isAskedAgain = true;
    if (isDispatching) return;
    isDispatching = true;
    const hadWork = pending.length > 0;
    try {
      while (isAskedAgain) {
        isAskedAgain = false;
        startWhatCan();
      }
    } catch (error) {
      log.error('coda fiscale: elenco delle RT non leggibile', messageOf(error));
      setTimeout(dispatch, READ_AGAIN_MS);
    } finally {
      isDispatching = false;
    }
    if (hadWork && pending.length === 0) tell('onDrained', () => deps.onDrained?.());
  }

  function startWhatCan(): void {
    if (paused || stopped || pending.length === 0) return;
    const usable = deps.printers();
    for (const entry of pending) {
      if (usable.all.length > 0 && !usable.all.some((id) => isFree(id) && mayUse(id))) return;
      const candidates = candidatesOf(entry, usable);
      if (candidates.length === 0) {
        giveUp(entry);
        continue;
      }
      const opened = candidates.filter(mayUse);
      const printerId = (opened.length > 0 ? opened : candidates).find((id) => isFree(id) && !entry.silent.has(id));
      if (printerId !== undefined) void start(entry, printerId);
    }
  }

  function giveUp(entry: Entry): void {
    takeOut(entry);
    tell('onGiveUp', () => deps.onGiveUp(entry.job, entry.lastReason));
    settle(entry);
  }

  async function start(entry: Entry, printerId: string): Promise<void> {
    takeOut(entry);
    running.add(printerId);
    const result = await runSafely(entry.job, printerId);
    running.delete(printerId);
    if (result.status === 'done' || stopped) settle(entry);
    else putBack(entry, printerId, result);
    dispatch();
  }

  async function runSafely(job: FiscalJob, printerId: string): Promise<FiscalRunResult> {
    try {
      return await deps.run(job, printerId);
    } catch (error) {
      log.error('coda fiscale: tentativo in errore, il job non si ritenta', job.id, messageOf(error));
      return FISCAL_RUN_DONE;
    }
  }

  function putBack(entry: Entry, printerId: string, result: UnfinishedRun): void {
    entry.lastReason = result.reason;
    (result.status === 'not_started' ? entry.refused : entry.silent).add(printerId);
    tell('onPutBack', () => deps.onPutBack(entry.job, printerId, result));
    putInPlace(entry);
  }

  const waiting = (jobId: string) => pending.find(({ job }) => job.id === jobId);

  return {
    enqueue: (job) =>
      new Promise((settled) => {
        if (stopped || known.has(job.id)) return settled();
        const entry: Entry = {
          job,
          seq: arrivals++,
          urgentAt: job.urgentAt,
          refused: new Set(),
          silent: new Set(),
          lastReason: null,
          settle: settled,
        };
        known.set(job.id, entry);
        putInPlace(entry);
        dispatch();
      }),
    wake(printerId) {
      // Also for what is at another printer now, and may come back.
      for (const { silent } of known.values()) silent.delete(printerId);
      dispatch();
    },
    expedite(jobId, at) {
      const entry = known.get(jobId);
      if (entry) entry.urgentAt ??= at;
      if (!waiting(jobId)) return false;
      setPending([...pending].sort(inOrder));
      dispatch();
      return true;
    },
    retry: dispatch,
    withdraw(jobId) {
      const entry = waiting(jobId);
      if (!entry) return false;
      takeOut(entry);
      settle(entry);
      return true;
    },
    pause: () => void (paused = true),
    resume() {
      paused = false;
      dispatch();
    },
    stop() {
      stopped = true;
      const left = pending;
      setPending([]);
      left.forEach(settle);
    },
    status: () => ({ running: running.size, pending: pending.length, paused }),
    pendingWhere: (test) => pending.filter(({ job }) => test(job)).length,
    isRunning: (printerId) => running.has(printerId),
    revision: () => revision,
    stranded() {
      if (!deps.mayUse || pending.length === 0) return new Set();
      const usable = deps.printers();
      return new Set(
        pending.slice(0, STRANDED_SCAN_LIMIT).flatMap((entry) => {
          const candidates = candidatesOf(entry, usable);
          if (candidates.some(mayUse)) return [];
          return candidates.find((id) => !entry.silent.has(id) && isOpenable(id)) ?? candidates.slice(0, 1);
        }),
      );
    },
  };
}
