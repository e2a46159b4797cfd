import { isRecord } from '../../../domain/json';
import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { StackCore } from '../../stack/stack-core';
import type { DeviceTurns } from './device-turns';
import { fiscalPrinterConfig } from './own-printers';
import type { PrinterReadings } from './printer-readings';

/** The printer is fine, but can't do what it was asked for. */
class NotOfferedError extends Error {}

export function notOffered({ name }: Pick<FiscalPrinterConfig, 'name'>, what: string): never {
  throw new NotOfferedError(`«${name}»: ${what}`);
}

interface ConnectionOptions {
  /** Only asks the printer something: how well it is stays as it was. */
  asksOnly?: boolean;
  /** Whether to look after its digital receipts first, when that is due; true when absent. */
  checksSettings?: boolean;
}

/** Talks to a fiscal printer when it is its turn, and notes how it was. Fails as the conversation does. */
export type WithAdapter = <Result>(
  printerId: string,
  talk: (adapter: FiscalAdapter, config: FiscalPrinterConfig) => Promise<Result>,
  options?: ConnectionOptions,
) => Promise<Result>;

interface Printers {
  turns: DeviceTurns;
  readings: PrinterReadings;
  /** Called with the printer connected, before anything else. */
  checkSettings(adapter: FiscalAdapter, config: FiscalPrinterConfig): Promise<void>;
  onConfig(config: FiscalPrinterConfig): void;
}

export function createPrinterConnection(
  core: StackCore,
  { turns, readings, checkSettings, onConfig }: Printers,
): WithAdapter {
  return (printerId, talk, { asksOnly = false, checksSettings = true } = {}) =>
    turns.withDevice(printerId, async () => {
      let adapter: FiscalAdapter | null = null;
      try {
        const printer = fiscalPrinterConfig(core, printerId);
        if (!printer.ok) throw new Error(printer.reason);
        const { config } = printer;
        onConfig(config);
        adapter = core.createAdapter(config.vendor, config.connection);
        await adapter.connect(config);
        if (checksSettings) await checkSettings(adapter, config);
        const before = readings.readingOf(printerId);
        const answer = await talk(adapter, config);
        // Whoever talked to it may have noted more than can be told from the answer.
        if (readings.readingOf(printerId) === before) noteAnswer(printerId, answer, asksOnly);
        return answer;
      } catch (error) {
        if (error instanceof NotOfferedError) readings.noteAnswer(printerId);
        else readings.noteSilence(printerId);
        throw error;
      } finally {
        await adapter?.disconnect().catch((error) => {
          log.warn('stampa fiscale: chiusura della connessione non riuscita', messageOf(error));
        });
      }
    });

  function noteAnswer(printerId: string, answer: unknown, asksOnly: boolean): void {
    if (asksOnly) readings.noteAnswer(printerId);
    else if (isRecord(answer) && answer.success === false) readings.noteRefusal(printerId);
    else readings.noteWork(printerId);
  }
}
