import { answerGestures } from './answers';
import { assetGestures } from './assets';
import { gestureRunner, type GestureSetting } from './gesture';
import { hoursGestures } from './hours';
import { mediaGestures } from './media';
import { noteAndStatusGestures } from './notes-and-status';
import { serviceGestures } from './services';

/**
 * All that a technician does to a work on site, with or without a network. Each gesture shows on the device at once and
 * leaves for the cloud by itself; it fails, and does nothing, when the work isn't on the device.
 */
export function createWorkGestures(setting: GestureSetting) {
  const run = gestureRunner(setting);
  return {
    /** Stores all the gestures that `body` makes, or none of them. */
    together: <Result>(body: () => Result): Result => setting.db.transaction(body),
    ...hoursGestures(run, setting),
    ...serviceGestures(run),
    ...answerGestures(run),
    ...assetGestures(run, setting),
    ...noteAndStatusGestures(run),
    ...mediaGestures(run, setting),
  };
}

export type WorkGestures = ReturnType<typeof createWorkGestures>;
