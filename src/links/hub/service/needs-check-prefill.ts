import type { PrintedNumbers } from '../../../domain/payments/printed-fiscal-number';
import { defaultFiscalDate } from '../../../print/receipts/paper-check/typed-numbers';
import type { HubEntry } from '../../../print/stack/hub-entry';
import { readLocationTimeZone } from '../../../store/settings/session-identity';
import type { HubDeps } from '../hub-deps';

interface CheckedPrinter {
  id: string;
  name: string;
  /** As its last document said; empty while nobody knows. */
  printerSerial: string;
  /** How it writes its numbers. */
  sample: PrintedNumbers | null;
}

/** What a form starts with in which somebody types the numbers of a document off its paper. */
export interface NeedsCheckPrefill {
  printers: CheckedPrinter[];
  printerId: string | null;
  /** DDMMYYYY; empty when it can't be told. */
  dateDigits: string;
}

export const NO_PREFILL: NeedsCheckPrefill = { printers: [], printerId: null, dateDigits: '' };

export function needsCheckPrefillOf(hub: HubDeps, { id, jobAt }: Pick<HubEntry, 'id' | 'jobAt'>): NeedsCheckPrefill {
  const { db, locationId, ledger } = hub;
  const printers = hub.fiscalPrinters
    .filter(({ enabled }) => enabled)
    .map((printer) => {
      const last = ledger.lastFiscalOn(printer.id);
      const sample = last && { zRepNumber: last.zRepNumber, fiscalNumber: last.fiscalNumber };
      return { id: printer.id, name: printer.name, printerSerial: last?.printerSerial ?? '', sample };
    });
  const printedBy = ledger.printerIdOf(id);
  const printer = printers.find((one) => one.id === printedBy) ?? printers[0];
  return {
    printers,
    printerId: printer?.id ?? null,
    dateDigits: defaultFiscalDate(jobAt, readLocationTimeZone(db, locationId)) ?? '',
  };
}
