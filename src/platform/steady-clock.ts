/**
 * Milliseconds on a clock that nobody can set: for how long something takes, and never for when it was. An Android device
 * may stop it while it sleeps.
 */
export const steadyNow = (): number => performance.now();

/** An instant on both clocks of the device. */
export interface Moment {
  steadyMs: number;
  wallMs: number;
}

export const thisMoment = (): Moment => ({ steadyMs: steadyNow(), wallMs: Date.now() });

/** Never less than has passed: the one clock stands still while the device sleeps, the other may have been set back. */
export const msSince = ({ steadyMs, wallMs }: Moment): number => Math.max(steadyNow() - steadyMs, Date.now() - wallMs);
