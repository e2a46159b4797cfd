/*
 * Runs the probes on timers: a full round at once and then every 5 minutes, a round for printers
 * that aren't ready every 10 seconds, and the last Z reports 30 seconds after the start and then
 * every minute. The function it returns ends these timers.
 */
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { PrinterProbes } from './printer-probes';

export const PRINTER_PROBE_INTERVAL_MS = 300_000;
export const NOT_READY_PROBE_INTERVAL_MS = 10_000;
export const Z_REPORT_START_DELAY_MS = 30_000;
export const Z_REPORT_START_RECHECK_MS = 60_000;

type ProbedStack = Pick<PrinterProbes, 'probeAll' | 'probeNotReady'> & { readLastZAtStart(): Promise<void> };

/** Keeps what the till knows of its printers fresh. Answers how to stop. */
export function startPrinterProbes(stack: ProbedStack): () => void {
  const run = (round: () => Promise<void>) => () =>
    void round().catch((error) => log.error('sonda delle stampanti: giro non riuscito', messageOf(error)));
  // The methods are taken off the stack object, so they must work without "this".
  const [all, notReady, lastZ] = [stack.probeAll, stack.probeNotReady, stack.readLastZAtStart].map(run) as [
    () => void,
    () => void,
    () => void,
  ];
  all();
  const timers = [setInterval(all, PRINTER_PROBE_INTERVAL_MS), setInterval(notReady, NOT_READY_PROBE_INTERVAL_MS)];
  // The first documents of the day go before yesterday's report.
  const firstZ = setTimeout(() => {
    lastZ();
    timers.push(setInterval(lastZ, Z_REPORT_START_RECHECK_MS));
  }, Z_REPORT_START_DELAY_MS);
  return () => {
    // Cleared before it fires, it never adds the Z interval; afterwards that interval is in timers
    // and goes with the others.
    clearTimeout(firstZ);
    timers.forEach(clearInterval);
  };
}
