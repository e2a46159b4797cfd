import { steadyNow } from '../../platform/steady-clock';

export const PREBILL_REPEAT_GUARD_MS = 1500;

export interface PressLock {
  /** Whether the press counts. */
  press(): boolean;
  /** For a press that came to nothing: the next one counts at once. */
  release(): void;
}

/** A printed pre-bill takes a moment to show, and whoever doesn't see it yet taps again. */
export function createPrebillPressLock(now = steadyNow): PressLock {
  let pressedAt: number | null = null;
  return {
    press() {
      const at = now();
      if (pressedAt !== null && at - pressedAt < PREBILL_REPEAT_GUARD_MS) return false;
      pressedAt = at;
      return true;
    },
    release() {
      pressedAt = null;
    },
  };
}
