import { canTakePaymentsHere, PAYMENT_WRITE_PERMISSION } from '../../../accounts/bar/device-mode';
import type { CheckoutOpened } from '../../../checkout/dialog/checkout-opened';
import { isPaidInFull } from '../../../checkout/services/order-money';
import { paidElsewhereNotice } from '../../../checkout/troubles-of-order';
import type { LocalDb } from '../../../store/local-db';
import { orderTotals } from '../../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder } from '../../../store/orders/work-order';
import { isHandheldDevice } from '../../../store/settings/session-choice';
import { checkoutOffReason } from '../../actions/checkout-off-reason';
import { unusedTypingText } from '../../keypad/unused-typing';
import { learnPayments } from '../learn-payments';
import type { RegisterPage } from '../register-page';

export const canPay = (page: RegisterPage): boolean =>
  canTakePaymentsHere({ hasPaymentWrite: page.can(PAYMENT_WRITE_PERMISSION), handheld: isHandheldDevice(page.db) });

/** An order whose last unpaid dish was taken off has nothing left to collect, and only waits to be closed. */
export const waitsToBeClosed = (db: LocalDb, orderId: string): boolean =>
  readOrder(db, orderId)?.status === OPEN_ORDER_STATUS && isPaidInFull(db, orderId);

const printOf = (page: RegisterPage, button: 'invoice' | CheckoutOpened['quick']) =>
  (button && page.layout.buttonOf(button)?.print) || undefined;

export function closePaidOrder(page: RegisterPage, button: CheckoutOpened['quick']): void {
  const { db, orderId, state } = page;
  if (state.checkout !== null || !canPay(page) || !waitsToBeClosed(db, orderId)) return;
  page.showCheckout({ orderId, quick: null, print: printOf(page, button) });
}

/** Opens one checkout, however fast the taps come. Answers whether it did. */
export function openCheckout(page: RegisterPage, opening: Pick<CheckoutOpened, 'quick' | 'invoice'>): boolean {
  const { db, orderId, state } = page;
  const blocked = checkoutOffReason(db, orderId, orderTotals(db, orderId).totalCents);
  if (state.checkout !== null || blocked !== null || !canPay(page) || !page.isDueSeen()) return false;
  const typed = page.keyed.get();
  const unused = typed?.mode === state.keypadMode ? unusedTypingText(typed, opening.quick !== null) : null;
  if (unused !== null) {
    page.closeDialog();
    page.explain('Prima di incassare', unused);
    return false;
  }
  // A sum that somebody had in mind for the checkout must not become the price of the next dish.
  page.changeKeypadMode(null);
  // Somebody may have cleared it up at the other till since.
  if (paidElsewhereNotice(db, orderId)) learnPayments(db, state.snapshot.order);
  const print = printOf(page, opening.invoice ? 'invoice' : opening.quick);
  page.showCheckout({
    ...opening,
    orderId,
    print: opening.invoice && print ? { sendUnsent: print.sendUnsent } : print,
  });
  return true;
}

/** Somebody has scanned a customer's invoicing data and waits for the invoice. */
export function invoiceScanned(page: RegisterPage, customerId: string): void {
  const { db, orderId } = page;
  const blocked = checkoutOffReason(db, orderId, orderTotals(db, orderId).totalCents);
  if (!canPay(page)) page.explain('Fattura', 'Da questo dispositivo non si incassa: la fattura si fa alla cassa.');
  else if (blocked) page.explain('Fattura', `Non si incassa: ${blocked}.`);
  else openCheckout(page, { quick: null, invoice: { customerId } });
}
