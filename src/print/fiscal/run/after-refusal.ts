import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';
import { log } from '../../../store/log';
import { describe } from '../../stack/note-ledger';
import { healthText } from '../printers/health-text';
import { isNotReady } from '../printers/printer-readings';
import { refusedDocumentCheck, type HealthAfterRefusal, type RefusalCheck } from './refused-document';

/** What the printer says of itself right after it refused a document. */
export interface PrinterAfterRefusal {
  health: HealthAfterRefusal;
  check: RefusalCheck;
  /** What keeps it from printing, in words. */
  trouble: string;
  /** Until it is asked again, a printer that refuses gets nothing else. */
  reading: PrinterHealth;
}

export async function askAfterRefusal(
  adapter: FiscalAdapter,
  { id, vendor }: FiscalPrinterConfig,
): Promise<PrinterAfterRefusal> {
  const health = await readHealth(adapter, id);
  const check = await refusedDocumentCheck(vendor, adapter);
  if (check.fate !== 'unchecked') {
    const { before: prima, after: dopo, fate: esito } = check;
    log.info('stampa fiscale: ultimo documento della RT dopo un rifiuto', id, { prima, dopo, esito });
  }
  return { ...health, check };
}

async function readHealth(adapter: FiscalAdapter, printerId: string): Promise<Omit<PrinterAfterRefusal, 'check'>> {
  const unknown = { trouble: healthText('out_of_service', null), reading: 'out_of_service' } as const;
  if (!adapter.queryHealth) return { ...unknown, health: 'not_read' };
  try {
    const health = await adapter.queryHealth();
    if (!isNotReady(health)) return { ...unknown, health: 'ready' };
    const detail = (await adapter.healthDetail?.()) ?? null;
    return { health: 'not_ready', trouble: healthText(health, detail), reading: health };
  } catch (error) {
    log.info('stampa fiscale: stato della RT non leggibile dopo il rifiuto', printerId, describe(error));
    return { ...unknown, health: 'unreadable' };
  }
}
