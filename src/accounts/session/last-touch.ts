import type { TokenStorage } from './token-storage';

const KEY = 'till.lastTouch';

/** Kept for the next start: an app that is killed can't lock itself in time. */
export const keepLastTouch = (storage: TokenStorage, wallMs: number): void => storage.set(KEY, String(wallMs));

/** Whether nobody has touched the till for so many minutes. Nobody knows when its clock was set back since. */
export function wasLeftAlone(storage: TokenStorage, minutes: number | null): boolean {
  const lastTouch = storage.get(KEY);
  if (minutes === null || lastTouch === null) return false;
  const idleMs = Date.now() - Number(lastTouch);
  return idleMs < 0 || idleMs >= minutes * 60_000;
}
