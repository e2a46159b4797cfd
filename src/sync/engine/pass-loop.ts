import { log } from '../../platform/log';
import { messageOf } from '../../domain/message-of';

/** The last one holds for every further setback. */
export const SYNC_BACKOFF_MS = [1000, 2000, 4000, 8000, 16_000, 30_000] as const;

export const backoffMs = (setbacks: number): number =>
  SYNC_BACKOFF_MS[Math.min(setbacks, SYNC_BACKOFF_MS.length) - 1] ?? 0;

/** A number is a wait in milliseconds; null waits until somebody asks. */
export type NextPass = 'at once' | 'after trouble' | number | null;

export interface Passes {
  run(): Promise<NextPass>;
  /** What the log says of a pass that broke off. */
  failureText: string;
  onFailure?(error: unknown): void;
  /** Whether one pass leads to the next; otherwise each has to be asked for. */
  goOn(): boolean;
}

/** Runs passes one after the other, never two at once. */
export function createPassLoop(passes: Passes) {
  let isRunning = false;
  /** A pass was asked for and hasn't begun. */
  let isWanted = false;
  /** The same, as long as the running pass meets no trouble. */
  let isWantedIfWell = false;
  let setbacks = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function run(): Promise<void> {
    isRunning = true;
    do {
      stopWaiting();
      isWanted = isWantedIfWell = false;
      const next = await runOne();
      if (next !== 'after trouble') isWanted ||= isWantedIfWell;
      if (passes.goOn()) schedule(next);
    } while (passes.goOn() && isWanted);
    isRunning = false;
    isWanted = false;
  }

  async function runOne(): Promise<NextPass> {
    try {
      return await passes.run();
    } catch (error) {
      log.error(passes.failureText, messageOf(error));
      passes.onFailure?.(error);
      return 'after trouble';
    }
  }

  function schedule(next: NextPass): void {
    if (next === 'at once') {
      setbacks = 0;
      isWanted = true;
    } else if (next !== null) {
      if (next === 'after trouble') setbacks += 1;
      waitFor(next === 'after trouble' ? backoffMs(setbacks) : next);
    }
  }

  function waitFor(ms: number): void {
    stopWaiting();
    timer = setTimeout(run, ms);
  }

  function stopWaiting(): void {
    clearTimeout(timer);
    timer = undefined;
  }

  /** Asks for a pass, right after the one that is running if there is one. */
  function kick(): void {
    if (isWanted) return;
    isWanted = true;
    // Whoever kicks has just answered a finger: the screen is drawn first.
    if (!isRunning) waitFor(0);
  }

  return {
    kick,
    /** The same, except while the loop waits out its trouble. */
    kickUnlessInTrouble(): void {
      if (isRunning) isWantedIfWell = true;
      else if (timer === undefined || setbacks === 0) kick();
    },
    stop(): void {
      stopWaiting();
      isWanted = false;
      setbacks = 0;
    },
  };
}
