import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { StackCore } from '../../stack/stack-core';
import type { WithAdapter } from '../printers/printer-connection';
import { countedZ } from './counted-z';
import type { WantedZ } from './wanted-z';
import type { ZReports } from './z-reports';

const REREAD_DELAY_MS = 5000;

/**
 * Closes a printer's day. When the answer gets lost the printer's own count of closures tells whether it did: a second try
 * would close an empty day, and the cloud would never hear of the first.
 */
export async function makeZReport(
  { now, sleep }: Pick<StackCore, 'now' | 'sleep'>,
  withAdapter: WithAdapter,
  zReports: Pick<ZReports, 'noteBegun' | 'takeUnheard'>,
  printerId: string,
  { closuresBefore = Infinity }: WantedZ,
): Promise<FiscalResult> {
  let before: number | null = null;
  let serialNumber: string | null = null;
  try {
    return await withAdapter(printerId, async (adapter) => {
      const unheard = zReports.takeUnheard(printerId);
      if (unheard) return unheard;
      ({ closures: before, serialNumber } = await closuresOf(adapter));
      if (before !== null && before > closuresBefore) {
        return countedZ({ closures: before, serialNumber }, now().toISOString());
      }
      // Stored first: a till that goes dark now tells the cloud when it is back.
      if (before !== null) zReports.noteBegun(printerId, { before, serialNumber, at: now().toISOString() });
      const result = await adapter.printZReport();
      return { ...result, printerSerialNumber: result.printerSerialNumber ?? serialNumber ?? undefined };
    });
  } catch (error) {
    if (before === null) throw error;
    await sleep(REREAD_DELAY_MS);
    const options = { asksOnly: true, checksSettings: false };
    const { closures: after } = await withAdapter(printerId, closuresOf, options).catch(() => UNKNOWN);
    if (after === null || after <= before) throw error;
    log.warn('chiusura fiscale: nessuna risposta, ma la RT ha chiuso la giornata', printerId, messageOf(error));
    return countedZ({ closures: after, serialNumber }, now().toISOString());
  }
}

/** Each is null when the printer doesn't say. */
interface PrinterClosures {
  closures: number | null;
  serialNumber: string | null;
}

const UNKNOWN: PrinterClosures = { closures: null, serialNumber: null };

export async function closuresOf(adapter: FiscalAdapter): Promise<PrinterClosures> {
  try {
    if (adapter.readCounters) return await adapter.readCounters();
    const info = await adapter.readInfo?.();
    return info ? { closures: info.lastZNumber, serialNumber: info.serialNumber } : UNKNOWN;
  } catch {
    return UNKNOWN;
  }
}
