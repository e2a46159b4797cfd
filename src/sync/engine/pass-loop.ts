/** The last one holds for every further setback. */
export const SYNC_BACKOFF_MS = [1000, 2000, 4000, 8000, 16_000, 30_000] as const;

export const backoffMs = (setbacks: number): number =>
  SYNC_BACKOFF_MS[Math.min(setbacks, SYNC_BACKOFF_MS.length) - 1] ?? 0;

/** A number is a wait in milliseconds; null waits until somebody asks. */
export type NextPass = 'at once' | 'after trouble' | number | null;

export type PassLoop = ReturnType<typeof createPassLoop>;

/** Runs passes one after the other. Only while `goesOn` does one pass lead to the next. */
export function createPassLoop(runPass: () => Promise<NextPass>, goesOn: () => boolean) {
  let isRunning = false;
  /** Somebody asked for a pass while one was running. */
  let isWanted = false;
  let setbacks = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function run(): Promise<void> {
    isRunning = true;
    do {
      stopWaiting();
      isWanted = false;
      const next = await runPass();
      if (goesOn()) schedule(next);
    } while (goesOn() && isWanted);
    isRunning = false;
  }

  function schedule(next: NextPass): void {
    if (next === 'at once') {
      setbacks = 0;
      isWanted = true;
    } else if (next === 'after trouble') {
      setbacks += 1;
      waitFor(backoffMs(setbacks));
    } else if (next !== null) {
      waitFor(next);
    }
  }

  function waitFor(ms: number): void {
    timer = setTimeout(kick, ms);
  }

  function stopWaiting(): void {
    clearTimeout(timer);
    timer = undefined;
  }

  /** Runs a pass now, or right after the one that is running. */
  function kick(): void {
    if (isRunning) isWanted = true;
    else void run();
  }

  return {
    kick,
    /** The same, but for a loop that is waiting out its trouble. */
    kickUnlessInTrouble(): void {
      if (timer === undefined || setbacks === 0) kick();
    },
    stop(): void {
      stopWaiting();
      isWanted = false;
      setbacks = 0;
    },
  };
}
