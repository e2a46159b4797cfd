import { msSince } from '../../platform/steady-clock';
import { onDiskError } from '../../store/db/disk-error';
import { Observed } from '../../platform/observed';
import { lastUserActivity } from './user-activity';

/** What a touch has set off may reach the disk only after the cloud has answered. */
const AFTER_TOUCH_MS = 5000;
/** Long enough to be read. */
export const TOLD_MS = 6000;

/** The disk has just refused something that somebody may have asked for, whatever became of the error. */
export const isTouchLost = new Observed(false);

let ending: ReturnType<typeof setTimeout> | undefined;

onDiskError(() => {
  const touch = lastUserActivity();
  if (touch === null || msSince(touch) > AFTER_TOUCH_MS) return;
  clearTimeout(ending);
  ending = setTimeout(() => isTouchLost.set(false), TOLD_MS);
  // It may come up while something is being drawn.
  if (!isTouchLost.get()) queueMicrotask(() => isTouchLost.set(true));
});
