import type { PaymentLine } from '../orders/records';
import { Records } from '../records';

export interface InvoiceRecord {
  readonly id: string;
  readonly locationId: string;
  readonly customerId: string;
  /** Null for an invoice over several orders. */
  readonly orderId: string | null;
  readonly number: string;
  readonly createdAt: string;
  /** Null while it is a draft. */
  readonly sentAt: string | null;
  readonly lines: readonly PaymentLine[];
}

/** A payment whose invoice follows later; the id is the payment's. */
export interface InvoiceToFollowRecord {
  readonly id: string;
  readonly locationId: string;
  readonly customerId: string;
  /** The goods left with a delivery note, which the office invoices. */
  readonly deliveryNote: boolean;
  readonly invoiceId: string | null;
}

export const documentRecords = () => ({
  invoices: new Records<InvoiceRecord>(),
  invoicesToFollow: new Records<InvoiceToFollowRecord>(),
});
