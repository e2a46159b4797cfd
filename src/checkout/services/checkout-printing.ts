import type { ReceiptWireLine } from '../../domain/payments/allocation/receipt-line';
import type { CardStamp } from '../../domain/payments/checkout/record-payment-input';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { EmitterHeader } from '../../store/catalogue/records';
import type { CustomerFields } from '../../store/customers/customer-fields';
import { noteSkippedPreBill } from '../../print/pre-bills/pre-bill-alert';
import type { ReceiptEntry } from '../rules/local-receipt-job';

export type CopyKind = 'receipt_copy' | 'invoice_copy' | 'prebill' | 'gift_card';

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

type Skipped = { status: 'skipped'; reason: string };

export type PrintAnswer = { status: 'queued'; printerId: string } | { status: 'already_known' } | Skipped;

export type CopyRoute =
  | { ok: true; departmentId: string; printerId: string; copies: number }
  | { ok: false; reason: string; missing: 'department' | 'printer' | null };

export type SkippedPreBillCause = 'no_printer' | 'no_department' | 'not_ready';

/** The device's printers, as the checkout calls on them. They answer at once; the paper comes later. */
export interface CheckoutPrinting {
  /** Called in the transaction of the payment: the receipt is recorded with it, and prints when that is over. */
  emitReceipt(entry: ReceiptEntry): PrintAnswer;
  printCopy(request: CourtesyCopyRequest): PrintAnswer;
  copyRoute(kind: CopyKind): CopyRoute;
  /** The pre-bill of a delivery note won't come out, and it is all the paper that the guest gets. */
  noteSkippedPreBill(cause: SkippedPreBillCause): void;
}

const NOT_RUNNING = 'la stampa non è avviata su questo dispositivo';
const notRunning = (): Skipped => ({ status: 'skipped', reason: NOT_RUNNING });

const NO_PRINTING: CheckoutPrinting = {
  emitReceipt: notRunning,
  printCopy: notRunning,
  copyRoute: () => ({ ok: false, reason: NOT_RUNNING, missing: null }),
  noteSkippedPreBill,
};

let registered = NO_PRINTING;

/** The app root hands them over; null takes them back. */
export function setCheckoutPrinting(printing: CheckoutPrinting | null): void {
  registered = printing ?? NO_PRINTING;
}

/** Those of the device, whenever they were handed over. */
export const checkoutPrinting: CheckoutPrinting = {
  emitReceipt: (entry) => registered.emitReceipt(entry),
  printCopy: (request) => registered.printCopy(request),
  copyRoute: (kind) => registered.copyRoute(kind),
  noteSkippedPreBill: (cause) => registered.noteSkippedPreBill(cause),
};
