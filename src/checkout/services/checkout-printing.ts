import { noteSkippedPreBill, type SkippedPreBillCause } from '../../print/pre-bills/pre-bill-alert';
import type { CopyPrinting, PrintAnswer } from '../../print/sheets/copy-printing';
import { NOT_PRINTING_TEXT } from '../../sync/gestures/kitchen/ticket-printer';
import type { ReceiptEntry } from '../rules/local-receipt-job';

/** The device's printers, as the checkout calls on them. They answer at once; the paper comes later. */
export interface CheckoutPrinting extends CopyPrinting {
  /** Called in the transaction of the payment: the receipt is recorded with it, and prints when that is over. */
  emitReceipt(entry: ReceiptEntry): PrintAnswer;
  /** The pre-bill of a delivery note won't come out, and it is all the paper that the guest gets. */
  noteSkippedPreBill(cause: SkippedPreBillCause): void;
  /** Nobody has heard lately of the till that prints for those without a fiscal printer. */
  isHubSilent(): boolean;
}

const notRunning = (): PrintAnswer => ({ status: 'skipped', reason: NOT_PRINTING_TEXT });

const NO_PRINTING: CheckoutPrinting = {
  emitReceipt: notRunning,
  printCopy: notRunning,
  copyRoute: () => ({ ok: false, reason: NOT_PRINTING_TEXT, missing: null }),
  noteSkippedPreBill,
  isHubSilent: () => false,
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
  isHubSilent: () => registered.isHubSilent(),
};
