import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { StackCore } from '../../stack/stack-core';
import type { WithAdapter } from '../printers/printer-connection';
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
): Promise<FiscalResult> {
  let before: number | null = null;
  try {
    return await withAdapter(printerId, async (adapter) => {
      const unheard = zReports.takeUnheard(printerId);
      if (unheard) return unheard;
      before = await closuresOf(adapter);
      // Stored first: a till that goes dark now tells the cloud when it is back.
      if (before !== null) zReports.noteBegun(printerId, before, now().toISOString());
      return adapter.printZReport();
    });
  } catch (error) {
    if (before === null) throw error;
    await sleep(REREAD_DELAY_MS);
    const options = { asksOnly: true, checksSettings: false };
    const after = await withAdapter(printerId, closuresOf, options).catch(() => null);
    if (after === null || after <= before) throw error;
    log.warn('chiusura fiscale: nessuna risposta, ma la RT ha chiuso la giornata', printerId, messageOf(error));
    return { success: true, zRepNumber: String(after), at: now().toISOString() };
  }
}

/** Null when the printer doesn't say. */
export async function closuresOf(adapter: FiscalAdapter): Promise<number | null> {
  try {
    if (adapter.readCounters) return (await adapter.readCounters()).closures;
    return (await adapter.readInfo?.())?.lastZNumber ?? null;
  } catch {
    return null;
  }
}
