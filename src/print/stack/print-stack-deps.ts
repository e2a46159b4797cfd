import type { FiscalAdapter } from '../../printers/fiscal/fiscal-adapter';
import type { FiscalConnection, FiscalVendor } from '../../printers/fiscal/printer-config';
import type { PrinterSendResult } from '../../printers/transports/printer-send-result';
import type { SerialLink } from '../../printers/transports/serial-link';
import type { CatalogPrinter } from '../../store/catalogue/records';

/** What the stack reaches the outside world through. Only `send` is a must. */
export interface PrintStackDeps {
  /** Sends one sheet to a ticket printer. Never fails. */
  send(printer: CatalogPrinter, data: Uint8Array): Promise<PrinterSendResult>;
  /** The line to a fiscal printer built into the till. */
  serialLink?(): SerialLink;
  /** A new driver for each conversation. */
  createAdapter?(vendor: FiscalVendor, connection: FiscalConnection): FiscalAdapter;
  /** What the cloud knows of receipts. Without it nobody is asked, and old ones wait. */
  server?: ReceiptServer;
  /** Asks the outbox to send soon: called after everything that the stack leaves there. */
  kick?(): void;
  now?(): Date;
  sleep?(ms: number): Promise<void>;
}

/** One fiscal document as the cloud knows it. */
export interface HubServerReceipt {
  paymentId: string;
  kind: 'sale' | 'void';
  status: 'issued' | 'discarded' | 'pending';
  /** "uncertain" when a printer may have issued it. */
  printerFailure: string | null;
  fiscalNumber: string | null;
  zRepNumber: string | null;
  fiscalDate: string | null;
  printerSerial: string | null;
}

export interface ReceiptServer {
  receiptStates(locationId: string, paymentIds: readonly string[]): Promise<readonly HubServerReceipt[]>;
}
