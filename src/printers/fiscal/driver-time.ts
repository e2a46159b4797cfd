import { pause } from '../../platform/pause';
import { steadyNow } from '../../platform/steady-clock';
import { houseNow } from '../../store/server-clock';

/** A printer adds up its day, seals it and prints it. Whoever gave up sooner would take a closed day for an open one. */
export const Z_LIMIT_MS = 90_000;

/** The clock and the waits of a driver: some printers take minutes to come back. */
export interface DriverTime {
  now(): Date;
  /** Milliseconds that only ever grow, whoever sets the clock. */
  elapsed(): number;
  sleep(ms: number): Promise<void>;
}

export const REAL_TIME: DriverTime = {
  now: houseNow,
  elapsed: steadyNow,
  sleep: pause,
};
