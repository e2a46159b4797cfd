import { drivesFiscalPrinter } from '../../../store/catalogue/readers/printers';
import type { CatalogFiscalPrinter } from '../../../store/catalogue/records';

export type PrinterRequest =
  | {
      kind: 'receipt';
      /** The till that took the payment, where the job says so. */
      paymentTerminalId?: string | null;
      /** This till took the payment. Asked when the job doesn't name a till. */
      ownPayment: boolean;
    }
  | {
      kind: 'void';
      /** Of the printer that issued the receipt. */
      printerSerial: string;
      /** That printer, when it was this till that printed the receipt. */
      salePrinterId: string | null;
    };

type Candidate = Pick<CatalogFiscalPrinter, 'id' | 'terminalId' | 'enabled'> & {
  /** As its last document said; null while nobody knows. */
  serialNumber?: string | null;
};

/** The fiscal printers that may print a document of this till, in the order given. Whatever issued a receipt here voids it. */
export function pickPrintersForJob<Printer extends Candidate>(
  request: PrinterRequest,
  till: { terminalId: string; isFiscalHub: boolean },
  printers: readonly Printer[],
): Printer[] {
  const driven = printers.filter((printer) => drivesFiscalPrinter(till, printer));
  if (request.kind === 'void') {
    const issuing = printers.filter(({ id }) => id === request.salePrinterId);
    return issuing.length > 0 ? issuing : printersOfReceipt(request, driven);
  }

  const own = driven.filter(({ terminalId }) => terminalId === till.terminalId);
  if (!till.isFiscalHub) return own;
  // The hub prints for the tills without a printer. Its own printer is for its own counter, if it works at all.
  const isOwnPayment = request.paymentTerminalId ? request.paymentTerminalId === till.terminalId : request.ownPayment;
  const usesOwn = isOwnPayment && own.some(({ enabled }) => enabled);
  return usesOwn ? own : driven.filter(({ terminalId }) => terminalId === null);
}

/** Only the printer that issued a receipt can void it. */
function printersOfReceipt<Printer extends Candidate>(
  { printerSerial }: Extract<PrinterRequest, { kind: 'void' }>,
  printers: readonly Printer[],
): Printer[] {
  const serialOf = ({ serialNumber }: Printer) => serialNumber?.trim() || null;
  const ways = [
    (printer: Printer) => serialOf(printer) === printerSerial.trim(),
    (printer: Printer) => serialOf(printer) === null,
  ];
  return ways.map((matches) => printers.filter(matches)).find((found) => found.length > 0) ?? [];
}
