import type { CloudContext } from '../context';
import { refuseReport, receiptId, reportedReceipt } from '../orders/receipts/reports';
import type { ReceiptRecord } from '../orders/records';
import type { CloudState } from '../state';

interface OfPayment {
  paymentId: string;
  locationId: string;
}

export function receiptView(receipt: ReceiptRecord, state: CloudState) {
  const { paymentId, kind, numbers } = receipt;
  const { orderId, amountCents, createdAt } = state.payments.get(paymentId)!;
  const voided = kind === 'sale' ? state.receipts.get(receiptId({ paymentId, kind: 'void' })) : undefined;
  return {
    __typename: 'Receipt',
    ...receipt,
    ...numbers,
    orderId,
    amountCents,
    createdAt,
    documentNumber: numbers && `${numbers.zRepNumber}-${numbers.fiscalNumber}`,
    voidedAt: voided?.issuedAt ?? null,
  };
}

/** The till that printed the receipt prints what voids it. Asked twice, there is still one. */
export function voidPhysicalReceipt({ paymentId, locationId }: OfPayment, context: CloudContext): ReceiptRecord {
  const { state, nextInstant } = context;
  const sale = reportedReceipt(context, { paymentId, locationId, kind: 'sale' });
  const { terminalId, numbers } = sale;
  if (sale.status !== 'issued' || !terminalId || !numbers) throw refuseReport('receipt_not_issued');
  const id = receiptId({ paymentId, kind: 'void' });
  const known = state.receipts.get(id);
  if (known && known.status !== 'discarded') return known;

  const message = {
    action: 'void_receipt',
    paymentId,
    locationId,
    correlationId: id,
    timestamp: nextInstant(),
    originalReceipt: numbers,
  };
  state.printJobs.put({ id, locationId, terminalId, topic: 'payments', message });
  return state.receipts.put({
    ...sale,
    id,
    kind: 'void',
    status: 'pending',
    issuedAt: null,
    numbers: null,
    printerFailure: null,
    digitalCopyUrl: null,
  });
}
