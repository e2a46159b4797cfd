import { Observed } from './observed';

/** Milliseconds since the epoch; 0 until the first touch since the start. */
const lastTouchAt = new Observed(0);

/** Called at the start of every touch in one of the till's windows, and for nothing else. */
export const noteUserActivity = (): void => lastTouchAt.set(Date.now());

export const lastUserActivityAt = lastTouchAt.get;

/** Listeners run before the touch has acted, so they must be short. */
export const onUserActivity = lastTouchAt.subscribe;

/** Waits until nobody has touched the till for `quietMs`, but never longer than `maxWaitMs`. */
export function whenQuiet(quietMs: number, maxWaitMs: number): Promise<void> {
  const deadline = Date.now() + maxWaitMs;
  return new Promise((resolve) => {
    const check = () => {
      const wait = Math.min(lastUserActivityAt() + quietMs, deadline) - Date.now();
      if (wait <= 0) resolve();
      else setTimeout(check, wait);
    };
    check();
  });
}
