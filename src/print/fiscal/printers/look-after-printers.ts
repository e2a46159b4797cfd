import { messageOf } from '../../../domain/message-of';
import { log } from '../../../store/log';
import type { StackCore } from '../../stack/stack-core';
import type { DeviceTurns } from './device-turns';
import { drivenFiscalPrinters, usableFiscalPrinters } from './own-printers';
import type { WithAdapter } from './printer-connection';
import type { PrinterReadings } from './printer-readings';

export const NOT_READY_PROBE_INTERVAL_MS = 10_000;

interface Printers {
  turns: DeviceTurns;
  readings: PrinterReadings;
  withAdapter: WithAdapter;
}

/**
 * Asks the printers that were off, or out of paper, whether they are back, for as long as documents wait for them. Answers
 * how to stop.
 */
export function lookAfterPrinters(
  core: StackCore,
  { turns, readings, withAdapter }: Printers,
  isAnythingWaiting: () => boolean,
): () => void {
  async function ask(printerId: string): Promise<void> {
    try {
      await withAdapter(printerId, async (adapter) => {
        const health = await adapter.queryHealth?.();
        readings.noteAnswer(printerId, health ?? 'ok');
      });
    } catch (error) {
      log.info('sonda: la stampante fiscale non ha risposto', printerId, messageOf(error));
    }
  }

  function askAll(): void {
    if (!isAnythingWaiting()) return;
    const printers = usableFiscalPrinters(drivenFiscalPrinters(core));
    if (!printers.ok) return;
    for (const { id } of printers.configs) {
      if (!readings.isReady(id) && !turns.isBusy(id)) void ask(id);
    }
  }

  const timer = setInterval(askAll, NOT_READY_PROBE_INTERVAL_MS);
  return () => clearInterval(timer);
}
