import { steadyNow } from '../../../platform/steady-clock';

export const SAME_CODE_WINDOW_MS = 2000;

export interface ScanDebounce {
  /** Whether a read is to be used. */
  accept(code: string, paused: boolean): boolean;
}

/** A label that stays in front of the camera is read again and again, but counts once. */
export function createScanDebounce(now: () => number = steadyNow, windowMs = SAME_CODE_WINDOW_MS): ScanDebounce {
  let last: { code: string; at: number } | null = null;
  return {
    accept(code, paused) {
      if (paused || code === '') return false;
      const before = last;
      last = { code, at: now() };
      return before?.code !== code || last.at - before.at >= windowMs;
    },
  };
}
