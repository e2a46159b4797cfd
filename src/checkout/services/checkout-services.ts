import type { CheckoutDocument } from '../../domain/payments/payment-vocabulary';
import { resolveOrderId } from '../../store/orders/work-order';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { houseNow } from '../../store/server-clock';
import { currentCustomerId } from '../../sync/cloud-ids/customer-renames';
import type { PaymentRecordRequest } from '../rules/record-request';
import { openCashDrawer } from './cash-drawer';
import { checkoutPrinting } from './checkout-printing';
import type { CheckoutTill } from './checkout-till';
import { printPreBill } from './courtesy-copy';
import { documentOutlook, type DocumentOutlook } from './document-outlook';
import { recordPayment } from './record-payment';

/** Records the payments of one till at one location, and says what comes out on paper. */
export interface CheckoutServices {
  /** The till has reached the cloud lately. */
  online: boolean;
  documentOutlook(document: CheckoutDocument, orderId: string, deliveryNote: boolean): DocumentOutlook;
  /** Never below 0. */
  remainingCents(orderId: string, totalCents: number): number;
  /** Throws only when nothing was written: the operator may then record the payment again. */
  recordPayment(request: PaymentRecordRequest): void;
  /** Why no pre-bill can come out of this till; null when one can. */
  preBillReason(): string | null;
  /** Throws when the sheet didn't come out; the message is for the operator. */
  printPreBill(orderId: string): void;
}

type Optional = 'printing' | 'openCashDrawer' | 'now';
export type CheckoutServicesOptions = Omit<CheckoutTill, Optional> & Partial<Pick<CheckoutTill, Optional>>;

export function createCheckoutServices(options: CheckoutServicesOptions): CheckoutServices {
  const till: CheckoutTill = { printing: checkoutPrinting, openCashDrawer, now: houseNow, ...options };
  const { db } = till;
  /** The cloud may have given the order another id since the checkout opened, and the customer too. */
  const current = (orderId: string) => resolveOrderId(db, orderId) ?? orderId;
  return {
    online: till.online,
    documentOutlook: (document, orderId, deliveryNote) =>
      documentOutlook(till, document, current(orderId), deliveryNote),
    remainingCents: (orderId, totalCents) => remainingCentsOf(db, current(orderId), totalCents),
    recordPayment(request) {
      const { orderId, customerId } = request.input;
      const renamed = { orderId: current(orderId), ...(customerId && { customerId: currentCustomerId(customerId) }) };
      recordPayment(till, { ...request, input: { ...request.input, ...renamed } });
    },
    preBillReason() {
      const route = till.printing.copyRoute('prebill');
      return route.ok ? null : `Il preconto non esce: ${route.reason}.`;
    },
    printPreBill: (orderId) => printPreBill(till, current(orderId)),
  };
}
