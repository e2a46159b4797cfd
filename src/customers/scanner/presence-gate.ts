import { steadyNow } from '../../platform/steady-clock';

export const PRESENCE_RESCAN_AFTER_MS = 3000;

export interface PresenceGate {
  /** Whether the code may go to the server now. */
  tryStart(code: string): boolean;
  finish(): void;
}

/** Keeps a voucher that stays in front of the camera from being used again with every frame. */
export function createPresenceGate(clock: () => number = steadyNow): PresenceGate {
  let busy = false;
  let last: string | null = null;
  let finishedAt = -Infinity;
  return {
    tryStart(code) {
      const isFresh = clock() - finishedAt < PRESENCE_RESCAN_AFTER_MS;
      if (busy || (code === last && isFresh)) return false;
      busy = true;
      last = code;
      return true;
    },
    finish() {
      busy = false;
      finishedAt = clock();
    },
  };
}
