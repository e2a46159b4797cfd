import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';
import { isNotReady } from '../printers/printer-readings';
import { refusedDocumentCheck, type HealthAfterRefusal, type RefusalCheck } from './refused-document';

/** What the printer says of itself right after it refused a document. */
export interface PrinterAfterRefusal {
  health: HealthAfterRefusal;
  check: RefusalCheck;
  /** As far as is known. */
  reading: PrinterHealth;
  /** What the printer itself says of its trouble. */
  detail: string | null;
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
  const unknown = { reading: 'ok', detail: null } as const;
  if (!adapter.queryHealth) return { ...unknown, health: 'not_read' };
  try {
    const reading = await adapter.queryHealth();
    if (!isNotReady(reading)) return { health: 'ready', reading, detail: null };
    return { health: 'not_ready', reading, detail: (await adapter.healthDetail?.()) ?? null };
  } catch (error) {
    log.info('stampa fiscale: stato della RT non leggibile dopo il rifiuto', printerId, messageOf(error));
    return { ...unknown, health: 'unreadable' };
  }
}
