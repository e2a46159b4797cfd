import type { ReceiptWireLine } from '../../domain/payments/allocation/receipt-line';
import type { CardStamp } from '../../domain/payments/checkout/record-payment-input';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { EmitterHeader } from '../../store/catalogue/records';
import type { CustomerFields } from '../../store/customers/customer-fields';

export type CopyKind = 'receipt_copy' | 'invoice_copy' | 'prebill' | 'gift_card';

export const COPY_LABELS: Record<CopyKind, string> = {
  receipt_copy: 'Copia scontrino',
  invoice_copy: 'Copia fattura',
  prebill: 'Preconto',
  gift_card: 'Gift card',
};

export interface CopyLine {
  description: string;
  quantity: number;
  /** Negative for a discount. */
  grossCents: number;
  /** Basis points; absent when the line has no single rate. */
  vatRate?: number;
}

export type CopyInvoiceLine = Pick<
  ReceiptWireLine,
  'description' | 'quantity' | 'vatRate' | 'grossCents' | 'taxableCents' | 'vatCents'
>;

export type CopyCustomer = Omit<CustomerFields, 'nickname' | 'note'>;

/** A sheet for the guest that is no fiscal document. */
export interface CourtesyCopyRequest {
  kind: CopyKind;
  /** What is copied: a payment by its key, for a pre-bill an order, or a gift card. */
  subjectId: string;
  at: string;
  locationName: string;
  lines: readonly CopyLine[];
  totalCents: number;
  /** What the guests have paid of it before. */
  paidCents?: number;
  /** What of it is on an invoice that follows: nobody has paid it, and nobody asks for it here. */
  invoicedLaterCents?: number;
  /** Null on a pre-bill. */
  serverPaymentId: string | null;
  cardAuthCode?: CardStamp['authCode'];
  emitter: EmitterHeader | null;
  locationEmail?: string | null;
  terminalName?: string | null;
  vatCents?: number | null;
  paymentMethod?: PaymentMethod;
  invoiceLines?: readonly CopyInvoiceLine[] | null;
  customer?: CopyCustomer | null;
  /** A pre-bill that the guest gets in place of a receipt. */
  deliveryNote?: true;
  giftCard?: { code: string; expiresAt: string } | null;
  /** The drawer opens after the sheet, on a printer that is set up for it. */
  cashDrawer?: true;
}
