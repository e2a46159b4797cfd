let lastAt = 0;
const listeners = new Set<() => void>();

/** Called at the start of every touch in one of the till's windows, and for nothing else. */
export function noteUserActivity(): void {
  lastAt = Date.now();
  for (const listener of listeners) listener();
}

/** Milliseconds since the epoch; 0 until the first touch since the start. */
export function lastUserActivityAt(): number {
  return lastAt;
}

/** Returns what removes the listener again. Listeners run before the touch has acted, so they must be short. */
export function onUserActivity(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** Waits until nobody has touched the till for `quietMs`, but never longer than `maxWaitMs`. */
export function whenQuiet(quietMs: number, maxWaitMs: number): Promise<void> {
  const deadline = Date.now() + maxWaitMs;
  return new Promise((resolve) => {
    const check = () => {
      const wait = Math.min(lastAt + quietMs, deadline) - Date.now();
      if (wait <= 0) resolve();
      else setTimeout(check, wait);
    };
    check();
  });
}
