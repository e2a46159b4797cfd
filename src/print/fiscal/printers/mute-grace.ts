import { isWithin } from '../is-within';
import { isServiceable, type HeardOfRt } from './printer-readings';

/** A printer that has just stopped answering is most likely back within this time: nobody opens another one for it. */
export const MUTE_GRACE_MS = 60_000;

interface Till {
  now(): Date;
  /** One that restarts is silent for a good reason. */
  isRestarting(printerId: string): boolean;
  /** Whether somebody waits to hear that the time is up. */
  isAwaited(): boolean;
  onOver(): void;
}

interface Grace {
  since: number;
  timer?: ReturnType<typeof setTimeout>;
}

export function createMuteGrace({ now, isRestarting, isAwaited, onOver }: Till) {
  const graces = new Map<string, Grace>();
  const isOn = ({ since }: Grace) => isWithin(MUTE_GRACE_MS, since, now().getTime());

  function waitForEnd(grace: Grace): void {
    grace.timer = setTimeout(
      () => (isOn(grace) ? waitForEnd(grace) : onOver()),
      MUTE_GRACE_MS - (now().getTime() - grace.since),
    );
  }

  function forget(printerId: string): void {
    clearTimeout(graces.get(printerId)?.timer);
    graces.delete(printerId);
  }

  return {
    hear({ reading: { printerId, reachable }, before }: HeardOfRt): void {
      if (reachable) return forget(printerId);
      if (graces.has(printerId) || !isServiceable(before) || isRestarting(printerId)) return;
      const grace: Grace = { since: now().getTime() };
      graces.set(printerId, grace);
      if (isAwaited()) waitForEnd(grace);
    },
    isOn(printerId: string): boolean {
      const grace = graces.get(printerId);
      return grace !== undefined && isOn(grace);
    },
    stop: () => [...graces.keys()].forEach(forget),
  };
}
