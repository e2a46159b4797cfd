import { isWithin } from '../is-within';

/** After so many failures in a row a silent printer is asked less often. */
export const MUTE_REPROBE_FAST_ATTEMPTS = 3;
export const MUTE_REPROBE_BACKOFF_MS = [30_000, 60_000] as const;

export function muteReprobeDelayMs(failures: number): number {
  const step = failures - MUTE_REPROBE_FAST_ATTEMPTS;
  return step < 0 ? 0 : (MUTE_REPROBE_BACKOFF_MS[step] ?? MUTE_REPROBE_BACKOFF_MS.at(-1)!);
}

interface Mute {
  failures: number;
  lastAt: number;
}

/** When to ask the printers again that don't answer. */
export function createMuteReprobes(now: () => Date) {
  const mutes = new Map<string, Mute>();
  return {
    isDue(printerId: string): boolean {
      const mute = mutes.get(printerId);
      return !mute || !isWithin(muteReprobeDelayMs(mute.failures), mute.lastAt, now().getTime());
    },
    /** Answers how long the printer is left alone now, when that has just changed. */
    noteSilence(printerId: string): { failures: number; delayMs: number } | null {
      const before = mutes.get(printerId)?.failures ?? 0;
      const failures = before + 1;
      mutes.set(printerId, { failures, lastAt: now().getTime() });
      const delayMs = muteReprobeDelayMs(failures);
      return delayMs === muteReprobeDelayMs(before) ? null : { failures, delayMs };
    },
    /** Answers whether it had been silent for long. */
    noteAnswer(printerId: string): boolean {
      const failures = mutes.get(printerId)?.failures ?? 0;
      mutes.delete(printerId);
      return failures >= MUTE_REPROBE_FAST_ATTEMPTS;
    },
  };
}

export type MuteReprobes = ReturnType<typeof createMuteReprobes>;
