export interface Sleeper {
  sleep(ms: number): Promise<void>;
  /** Nobody sleeps on. */
  wakeAll(): void;
}

export function createSleeper(): Sleeper {
  const asleep = new Map<ReturnType<typeof setTimeout>, () => void>();
  return {
    sleep: (ms) =>
      new Promise((resolve) => {
        const timer = setTimeout(() => {
          asleep.delete(timer);
          resolve();
        }, ms);
        asleep.set(timer, resolve);
      }),
    wakeAll() {
      for (const [timer, wake] of asleep) {
        clearTimeout(timer);
        wake();
      }
      asleep.clear();
    },
  };
}
