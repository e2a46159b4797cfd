import { log } from '../../../../platform/log';
import type { DriverTime } from '../../driver-time';
import { RtUnreachableError } from '../../rt-unreachable-error';
import { QUERY_PRINTER_STATUS, RESTART } from '../commands';
import type { EpsonLine } from '../epson-line';

const COMMAND_BUDGET_MS = 5000;
const GOING_DOWN_MS = 15_000;
const DOWN_POLL = { budgetMs: 1000, pauseMs: 500 };
/** From the command on. The printer answers again before it can work. */
const EARLIEST_RETURN_MS = 20_000;
const RETURN_PAUSE_MS = 2000;
const COMING_BACK_MS = 120_000;
const QUIET_MS = 10_000;

/** Completes when the printer is back at work; `reconnect` fails for as long as it isn't. */
export async function restartPrinter(line: EpsonLine, reconnect: () => Promise<void>, time: DriverTime): Promise<void> {
  const earliestReturn = time.elapsed() + EARLIEST_RETURN_MS;
  await line.post(RESTART, COMMAND_BUDGET_MS).catch((error: unknown) => {
    // It may go down before its answer is out. Given up here, it would get receipts while it comes up.
    if (!(error instanceof RtUnreachableError) || error.neverSent) throw error;
  });
  log.info('[epson] restart: comando inviato, attendo lo spegnimento');

  const downSince = await waitUntilDown(line, time);
  if (downSince === null) {
    log.warn('[epson] restart: la stampante non si è mai spenta, riavvio forse ignorato');
    await time.sleep(Math.max(0, earliestReturn - time.elapsed()));
  } else {
    await waitUntilBack();
    log.info('[epson] restart: la stampante è tornata online');
  }
  await time.sleep(QUIET_MS);

  async function waitUntilBack(): Promise<void> {
    for (;;) {
      await time.sleep(RETURN_PAUSE_MS);
      if (time.elapsed() < earliestReturn) continue;
      try {
        return await reconnect();
      } catch {
        if (time.elapsed() - downSince! < COMING_BACK_MS) continue;
        throw new Error(`Stampante non tornata online dopo il riavvio (${line.config.ip})`);
      }
    }
  }
}

/** When it stopped answering; null when it never did. */
async function waitUntilDown(line: EpsonLine, time: DriverTime): Promise<number | null> {
  const end = time.elapsed() + GOING_DOWN_MS;
  while (time.elapsed() < end) {
    try {
      await line.post(QUERY_PRINTER_STATUS, DOWN_POLL.budgetMs);
    } catch {
      return time.elapsed();
    }
    await time.sleep(DOWN_POLL.pauseMs);
  }
  return null;
}
