/** Timers by name: each runs once at a time, and a new one takes the place of the old. */
export function createTimers<Name extends string>() {
  const running = new Map<Name, () => void>();

  function stop(...names: Name[]): void {
    for (const name of names) {
      running.get(name)?.();
      running.delete(name);
    }
  }

  return {
    stop,
    isRunning: (name: Name) => running.has(name),

    after(name: Name, ms: number, work: () => void): void {
      stop(name);
      const timer = setTimeout(() => {
        running.delete(name);
        work();
      }, ms);
      running.set(name, () => clearTimeout(timer));
    },

    every(name: Name, ms: number, work: () => void): void {
      stop(name);
      const timer = setInterval(work, ms);
      running.set(name, () => clearInterval(timer));
    },
  };
}
