import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { allocateLocalPayment, type LocalAllocation } from '../rules/local-allocation';
import { buildLocalReceiptJob, type LocalReceiptJob } from '../rules/local-receipt-job';
import type { PaymentRecordRequest } from '../rules/record-request';
import type { CheckoutTill } from './checkout-till';
import { documentOutlook } from './document-outlook';

/** A payment with what has to be known of its order before it is written. */
export interface PreparedPayment extends PaymentRecordRequest {
  at: string;
  allocation: LocalAllocation;
  /** The receipt that this till prints; null when somebody else makes the document. */
  receipt: LocalReceiptJob | null;
}

export function preparePayment(till: CheckoutTill, request: PaymentRecordRequest): PreparedPayment {
  const { db } = till;
  const { input, document, amountCents } = request;
  const { orderId, mode, items } = input;
  const at = till.now().toISOString();
  const remainingCents = remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents);
  const allocation = allocateLocalPayment(db, { orderId, mode, amountCents, items, remainingCents });
  // The outlook of a delivery note asks the printers, and nothing of theirs may get in the way of the money.
  const emitsHere = !input.deliveryNote && documentOutlook(till, document, orderId, false).emitsHere;
  return { ...request, at, allocation, receipt: emitsHere ? receiptOf(db, request, at, allocation) : null };
}

function receiptOf(
  db: LocalDb,
  { input, amountCents }: PaymentRecordRequest,
  at: string,
  allocation: LocalAllocation,
): LocalReceiptJob {
  if (!allocation.ok) return allocation;
  const { id: paymentId = null, locationId, method, customerId = null, lotteryCode = null } = input;
  const facts = { paymentId, locationId, amountCents, method, at, customerId, lotteryCode };
  return buildLocalReceiptJob(db, facts, allocation.lines);
}
