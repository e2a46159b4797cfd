import type { FiscalPrinterConfig } from '../../../printers/fiscal/printer-config';
import { resolveFiscalPrinter, type ResolvedFiscalPrinter } from '../../../printers/fiscal/resolve-printer';
import { printersIDrive, readFiscalPrinters } from '../../../store/catalogue/readers/printers';
import { iAmFiscalHub } from '../../../store/catalogue/readers/tills';
import type { CatalogFiscalPrinter } from '../../../store/catalogue/records';
import type { PrintJobKind } from '../../ledger/ledger-entry';
import {
  ledgerDigitalCopiesPending,
  ledgerEntry,
  ledgerLastFiscalOnPrinter,
  ledgerOpenVoids,
} from '../../ledger/ledger-reads';
import type { StackCore } from '../../stack/stack-core';
import { NO_FISCAL_PRINTER_TEXT } from '../../texts/off-reasons';
import { pickPrintersForJob, type PrinterRequest } from './pick-printers';

type Till = Pick<StackCore, 'db' | 'locationId' | 'terminalId'>;

export const drivenFiscalPrinters = ({ db, locationId, terminalId }: Till): CatalogFiscalPrinter[] =>
  printersIDrive(db, locationId, terminalId);

/**
 * Those that this till drives, and those that have yet to void a receipt that it had them issue: no other printer can, and
 * no other till may know of it, whoever has become the hub since.
 */
export const fiscalPrintersInUse = (till: Till): CatalogFiscalPrinter[] =>
  withOwing(
    till,
    drivenFiscalPrinters(till),
    ledgerOpenVoids(till.db).map(({ subjectId }) => ledgerEntry(till.db, subjectId)?.printerId),
  );

/** Those in use, and those that still have the digital copy of a document that they issued for this till. */
export const fiscalPrintersToAsk = (till: Till): CatalogFiscalPrinter[] =>
  withOwing(
    till,
    fiscalPrintersInUse(till),
    ledgerDigitalCopiesPending(till.db).map(({ entry }) => entry.printerId),
  );

function withOwing(
  { db, locationId }: Till,
  printers: CatalogFiscalPrinter[],
  owing: readonly (string | null | undefined)[],
): CatalogFiscalPrinter[] {
  const missing = owing.filter((printerId) => !printers.some(({ id }) => id === printerId));
  return missing.length === 0
    ? printers
    : [...printers, ...readFiscalPrinters(db, locationId).filter(({ id }) => missing.includes(id))];
}

/** Those that could print such a document here. */
export const fiscalPrintersFor = (till: Till, kind: PrintJobKind): CatalogFiscalPrinter[] =>
  kind === 'void' ? fiscalPrintersInUse(till) : drivenFiscalPrinters(till);

export function printersForJob(till: Till, request: PrinterRequest): CatalogFiscalPrinter[] {
  const { db, locationId, terminalId } = till;
  const possible = fiscalPrintersFor(till, request.kind);
  const printers =
    request.kind === 'receipt'
      ? possible
      : possible.map((printer) => ({
          ...printer,
          serialNumber: ledgerLastFiscalOnPrinter(db, printer.id)?.printerSerial ?? null,
        }));
  return pickPrintersForJob(request, { terminalId, isFiscalHub: iAmFiscalHub(db, locationId, terminalId) }, printers);
}

export type UsablePrinters = { ok: true; configs: FiscalPrinterConfig[] } | { ok: false; reason: string };

/** Those that are switched on and set up, in the order given; or why there is none. */
export function usableFiscalPrinters(printers: readonly CatalogFiscalPrinter[]): UsablePrinters {
  const resolved = printers.filter(({ enabled }) => enabled).map(resolveFiscalPrinter);
  const configs = resolved.flatMap((printer) => (printer.ok ? printer.config : []));
  if (configs.length > 0) return { ok: true, configs };
  const [reason = NO_FISCAL_PRINTER_TEXT] = resolved.flatMap((printer) => (printer.ok ? [] : printer.reason));
  return { ok: false, reason };
}

export function fiscalPrinterConfig({ db, locationId }: Till, printerId: string): ResolvedFiscalPrinter {
  const printer = readFiscalPrinters(db, locationId).find(({ id }) => id === printerId);
  return printer
    ? resolveFiscalPrinter(printer)
    : { ok: false, reason: `nessuna stampante fiscale con id ${printerId}` };
}
