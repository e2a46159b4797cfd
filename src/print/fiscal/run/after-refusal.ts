import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { FiscalAdapter } from '../../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import type { StackCore } from '../../stack/stack-core';
import { askHealth } from '../printers/ask-health';
import { isNotReady, type HealthAnswer } from '../printers/printer-readings';
import { refusedDocumentCheck, type HealthAfterRefusal, type RefusalCheck } from './refused-document';

/** What the printer says of itself right after it refused a document. */
export interface PrinterAfterRefusal {
  health: HealthAfterRefusal;
  check: RefusalCheck;
  /** Null when nobody knows. */
  answer: HealthAnswer | null;
}

export async function askAfterRefusal(
  core: StackCore,
  adapter: FiscalAdapter,
  { id, vendor }: FiscalPrinterConfig,
): Promise<PrinterAfterRefusal> {
  const health = await readHealth(core, adapter, id);
  const check = await refusedDocumentCheck(vendor, adapter);
  if (check.fate !== 'unchecked') {
    const { before: prima, after: dopo, fate: esito } = check;
    log.info('stampa fiscale: ultimo documento della RT dopo un rifiuto', id, { prima, dopo, esito });
  }
  return { ...health, check };
}

async function readHealth(
  core: StackCore,
  adapter: FiscalAdapter,
  printerId: string,
): Promise<Omit<PrinterAfterRefusal, 'check'>> {
  try {
    const answer = await askHealth(core, adapter, printerId);
    if (!answer) return { health: 'not_read', answer };
    return { health: isNotReady(answer.health) ? 'not_ready' : 'ready', answer };
  } catch (error) {
    log.info('stampa fiscale: stato della RT non leggibile dopo il rifiuto', printerId, messageOf(error));
    return { health: 'unreadable', answer: null };
  }
}
