import { messageOf } from '../../../domain/message-of';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import { log } from '../../../store/log';
import type { StackCore } from '../../stack/stack-core';
import type { DeviceTurns } from './device-turns';
import { fiscalPrinterConfig } from './own-printers';
import type { PrinterReadings } from './printer-readings';

/** Talks to a fiscal printer when it is its turn, and notes whether it answered. Fails as the conversation does. */
export type WithAdapter = <Result>(
  printerId: string,
  talk: (adapter: FiscalAdapter, config: FiscalPrinterConfig) => Promise<Result>,
) => Promise<Result>;

export function createPrinterConnection(
  core: StackCore,
  { withDevice }: DeviceTurns,
  readings: PrinterReadings,
): WithAdapter {
  return (printerId, talk) =>
    withDevice(printerId, async () => {
      let adapter: FiscalAdapter | null = null;
      try {
        const printer = fiscalPrinterConfig(core, printerId);
        if (!printer.ok) throw new Error(printer.reason);
        const { config } = printer;
        adapter = core.createAdapter(config.vendor, config.connection);
        await adapter.connect(config);
        readings.noteAnswer(printerId);
        return await talk(adapter, config);
      } catch (error) {
        readings.noteSilence(printerId);
        throw error;
      } finally {
        await adapter?.disconnect().catch((error) => {
          log.warn('stampa fiscale: chiusura della connessione non riuscita', messageOf(error));
        });
      }
    });
}
