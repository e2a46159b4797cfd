import type {
  FiscalPrinterHealthInput,
  ReceiptRef,
  RerouteReceipts,
  ServerReceipt,
} from '../../api/operations/payments/receipts';
import type { FiscalAdapter } from '../../printers/fiscal/fiscal-adapter';
import type { FiscalConnection, FiscalVendor } from '../../printers/fiscal/printer-config';
import type { PrinterSendResult } from '../../printers/transports/printer-send-result';
import type { SerialLink } from '../../printers/transports/serial-link';
import type { CatalogPrinter } from '../../store/catalogue/records';
import type { ClosureServer } from '../closure/closure-deps';

/** What the stack reaches the outside world through. Only `send` is a must. */
export interface PrintStackDeps {
  /** Sends one sheet to a ticket printer. Never fails. */
  send(printer: CatalogPrinter, data: Uint8Array): Promise<PrinterSendResult>;
  /** Whether anything listens there. Without it nobody knows how a ticket printer is before it gets a sheet. */
  probeTcp?(host: string, port: number | null): Promise<{ ok: true } | { ok: false; reason: string }>;
  /** The line to a fiscal printer built into the till. */
  serialLink?(): SerialLink;
  /** A new driver for each conversation. */
  createAdapter?(vendor: FiscalVendor, connection: FiscalConnection): FiscalAdapter;
  /** What the cloud knows of receipts. Without it nobody is asked, and old ones wait. */
  server?: ReceiptServer;
  /** With it the till closes the location's fiscal day by itself, where the back office wants that. */
  closureServer?: ClosureServer;
  /** Tells the cloud how a fiscal printer is. Fails with the cloud's own error. */
  reportHealth?(printerId: string, patch: HealthPatch): Promise<void>;
  /** Asks the outbox to send soon: called after everything that the stack leaves there. */
  kick?(): void;
  now?(): Date;
  sleep?(ms: number): Promise<void>;
}

/** What the cloud hears of a fiscal printer: only what has changed. */
export type HealthPatch = Omit<FiscalPrinterHealthInput, 'locationId' | 'printerId'>;

export interface UnnumberedReceipt {
  paymentId: string;
  amountCents: number;
  createdAt: string;
}

/** What the cloud knows of fiscal documents, and decides about those that didn't print. Its errors are for the operator. */
export interface ReceiptServer {
  /** The latest of the location that have no number yet. */
  withoutNumber(locationId: string): Promise<readonly UnnumberedReceipt[]>;
  receiptStates(locationId: string, paymentIds: readonly string[]): Promise<readonly ServerReceipt[]>;
  /** Whether the till may print the document again. */
  reprint(
    document: ReceiptRef & { terminalId: string },
  ): Promise<{ outcome: 'row'; receipt: ServerReceipt } | { outcome: 'discarded' }>;
  discard(document: ReceiptRef & { reason: string | null }): Promise<void>;
  /** Answers the payments whose receipts the location's hub prints now. */
  rerouteToHub(receipts: RerouteReceipts): Promise<readonly string[]>;
}

/** The cloud's own "no", where any other error leaves open what it has done. */
export class ReceiptServerRefusal extends Error {}
