import { pause } from '../../platform/pause';
import { msSince, thisMoment, type Moment } from '../../platform/steady-clock';
import { Observed } from '../../platform/observed';

const lastTouch = new Observed<Moment | null>(null);

/** Called at the start of every touch in one of the till's windows, and for nothing else. */
export const noteUserActivity = (): void => lastTouch.set(thisMoment());

/** Null until the first touch since the start. */
export const lastUserActivity = lastTouch.get;

/** Listeners run before the touch has acted, so they must be short. */
export const onUserActivity = lastTouch.subscribe;

/** Waits until nobody has touched the till for `quietMs`, but never longer than `maxWaitMs`. */
export function whenQuiet(quietMs: number, maxWaitMs: number): Promise<void> {
  const start = thisMoment();
  return new Promise((resolve) => {
    const check = () => {
      const touch = lastTouch.get();
      const waitMs = touch && Math.min(quietMs - msSince(touch), maxWaitMs - msSince(start));
      if (waitMs === null || waitMs <= 0) resolve();
      else setTimeout(check, waitMs);
    };
    check();
  });
}

/** For what can wait until the page that has just come up is drawn, and nobody touches the till. */
export async function whenIdle(quietMs: number, maxWaitMs: number): Promise<void> {
  await pause(quietMs);
  await whenQuiet(quietMs, maxWaitMs);
}
