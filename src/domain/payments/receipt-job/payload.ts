import type { CustomerFiscalId } from '../../fiscal-identity/receipt-customer';
import type { ReceiptWireLine } from '../allocation/receipt-line';

/**
 * A fiscal document to print, as the checkout writes it, the cloud hands it to the location's hub and the ledger keeps
 * it. Once written the text never changes: what it said is what was printed.
 */
export type ReceiptPrintJobPayload = PrintReceiptPayload | VoidReceiptPayload;

interface JobFacts {
  paymentId: string;
  locationId: string;
  /** The hub echoes it when it acknowledges the job. */
  correlationId: string;
  /** When the document was asked for; the age of the job counts from here. */
  timestamp: string;
}

export interface PrintReceiptPayload extends JobFacts {
  action: 'print_receipt';
  document: ReceiptJobDocument;
  /** The till that took the payment. */
  paymentTerminalId?: string;
  /** Set when the guest is waiting for it. */
  urgentRequestedAt?: string;
}

export interface VoidReceiptPayload extends JobFacts {
  action: 'void_receipt';
  originalReceipt?: OriginalReceipt;
  /** The one that the voided receipt carried. */
  lotteryCode?: string;
}

/** The numbers of a receipt that is to be voided, as they were stored. */
export interface OriginalReceipt {
  fiscalNumber: string;
  zRepNumber: string;
  fiscalDate: string;
  printerSerial: string;
}

export interface ReceiptJobDocument {
  amountCents: number;
  /** A payment method; the cloud may know one that this till can't print yet. */
  method: string;
  emitterFiscalId: null;
  /** Null whenever there is a lottery code: a receipt carries one or the other. */
  customerFiscalId: CustomerFiscalId | null;
  lotteryCode?: string;
  lines: ReceiptWireLine[];
}
