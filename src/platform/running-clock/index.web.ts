import type { RunningClock } from './running-clock';

export const runningClock: RunningClock = { now: () => performance.now(), boot: `page ${performance.timeOrigin}` };
