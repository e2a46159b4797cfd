import type { CloudContext } from '../../context';
import { openOrderAt } from '../../floor/open-order';
import { keepOrder } from '../order';
import type { ReceiptRecord } from '../records';
import { refuseReport, reportedReceipt, type OfReceipt } from './reports';

// What becomes of a receipt that a till hasn't printed. The cloud decides, since another till may have had it meanwhile.

const stateOf = ({ paymentId, kind, status, printerFailure, numbers }: ReceiptRecord) => ({
  paymentId,
  kind,
  status,
  printerFailure,
  ...numbers,
});

interface OfPayments {
  locationId: string;
  paymentIds: readonly string[];
}

export const receiptStates = ({ locationId, paymentIds }: OfPayments, { state }: CloudContext) =>
  paymentIds
    .flatMap((paymentId) => state.receipts.where('paymentId', paymentId))
    .filter((receipt) => receipt.locationId === locationId)
    .map(stateOf);

/** The answer may be lost, and the till then asks again: nothing changes until it reports what its printer did. */
export function reprintReceipt({ terminalId, ...of }: OfReceipt & { terminalId: string }, context: CloudContext) {
  const receipt = reportedReceipt(context, of);
  if (receipt.status === 'discarded') throw refuseReport('receipt_discarded');
  const isTheirs = receipt.terminalId === terminalId && receipt.printerFailure !== null;
  if (receipt.status === 'pending' && !isTheirs && !isLeftBehind(receipt, terminalId, context)) {
    throw refuseReport('receipt_not_reprintable');
  }
  return stateOf(receipt);
}

/** The till that was to print it is no hub any more, and has no printer of its own. */
function isLeftBehind({ locationId, terminalId }: ReceiptRecord, asking: string, { state }: CloudContext): boolean {
  if (terminalId === asking || state.locationHubs.get(locationId)?.fiscalHubTerminalId !== asking) return false;
  return state.fiscalPrinters.where('locationId', locationId).every((printer) => printer.terminalId !== terminalId);
}

export function discardReceipt({ reason: _reason, ...of }: OfReceipt & { reason?: string }, context: CloudContext) {
  const receipt = reportedReceipt(context, of);
  if (receipt.status === 'discarded') return stateOf(receipt);
  if (receipt.status !== 'pending' || receipt.printerFailure !== 'refused') {
    throw refuseReport('receipt_not_discardable');
  }
  context.state.printJobs.delete(receipt.id);
  if (receipt.kind === 'sale') cancelPayment(receipt.paymentId, context);
  return stateOf(context.state.receipts.put({ ...receipt, status: 'discarded' }));
}

/** There was no sale: the order is to be paid again, at its table if nobody else sits there by now. */
function cancelPayment(paymentId: string, context: CloudContext): void {
  const { state } = context;
  const payment = state.payments.put({ ...state.payments.get(paymentId)!, status: 'canceled' });
  const order = state.orders.get(payment.orderId)!;
  const seated = order.tableId ? openOrderAt(state, order.tableId) : undefined;
  const tableId = seated && seated.id !== order.id ? null : order.tableId;
  keepOrder(context, { ...order, tableId, status: 'open' });
}

export function rerouteToHub(
  { locationId, terminalId, paymentIds }: OfPayments & { terminalId: string },
  { state }: CloudContext,
): string[] {
  const hub = state.locationHubs.get(locationId)?.fiscalHubTerminalId;
  if (!hub) return [];
  return paymentIds.filter((id) => {
    const receipt = state.receipts.get(id);
    if (receipt?.locationId !== locationId || receipt.status !== 'pending') return false;
    if (receipt.terminalId === hub && terminalId !== hub) return true;
    if (receipt.terminalId !== terminalId || receipt.printerFailure === 'uncertain') return false;
    // A device that was the hub itself leaves it to the one in its place, which never got it.
    if (terminalId !== hub) state.receipts.put({ ...receipt, terminalId: hub, printerFailure: null });
    state.printJobs.put({ ...state.printJobs.get(id)!, terminalId: hub, isTaken: false });
    return true;
  });
}
