import { thisMoment } from '../../platform/steady-clock';
import type { TokenStorage } from './token-storage';

const KEY = 'till.lastTouch';

/** Kept for the next start: an app that is killed can't lock itself in time. */
export const keepLastTouch = (storage: TokenStorage, wallMs: number): void => storage.set(KEY, String(wallMs));

/**
 * Whether nobody has touched the till for so many minutes, by the device's own clock both times: it tells when an empty
 * battery has set it back, and nobody knows how long the till lay there.
 */
export function wasLeftAlone(storage: TokenStorage, minutes: number | null): boolean {
  const lastTouch = storage.get(KEY);
  if (minutes === null || lastTouch === null) return false;
  const idleMs = thisMoment().wallMs - Number(lastTouch);
  return idleMs < 0 || idleMs >= minutes * 60_000;
}
