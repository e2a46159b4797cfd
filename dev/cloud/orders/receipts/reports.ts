/*
 * Keeps the record of a printed receipt in step with what tills report: printed with its fiscal
 * numbers, handed to the printer, or failed. Each report goes through reportedReceipt first, which
 * refuses it if the receipt is unknown, belongs to another location or isn't for a physical
 * printer. A repeated or late report leaves an issued receipt issued, with its first issuedAt.
 */
import type { ReceiptKind } from '../../../../src/api/schema-enums';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import type { FiscalNumbers, ReceiptRecord } from '../records';

export interface OfReceipt {
  paymentId: string;
  locationId: string;
  kind: ReceiptKind;
}

export const refuseReport = (rule: string) => refusal('RECEIPT_PRINT_VALIDATION_ERROR', rule);

/**
 * A sale and its void are two receipts of one payment: for payment p1 they are kept as "p1" and
 * "p1_void".
 */
export const receiptId = ({ paymentId, kind }: Pick<OfReceipt, 'kind' | 'paymentId'>) =>
  kind === 'void' ? `${paymentId}_void` : paymentId;

/** The receipt that a till reports on. Reports may arrive before their payment, and are sent again later. */
export function reportedReceipt({ state }: CloudContext, of: OfReceipt): ReceiptRecord {
  const receipt = state.receipts.get(receiptId(of));
  // A missing receipt gives undefined here, so an unknown id and another location's receipt get
  // the same refusal.
  if (receipt?.locationId !== of.locationId) throw refuseReport('receipt_not_requested');
  if (receipt.provider !== 'physical_printer') throw refuseReport('receipt_not_printed_in_location');
  return receipt;
}

/** Some tills write "10" where others write "0010". */
const bare = (number: string) => number.replace(/^0+(?=\d)/, '');

export function recordPrintedReceipt(
  { paymentId, locationId, kind, ...numbers }: OfReceipt & FiscalNumbers,
  context: CloudContext,
): ReceiptRecord {
  const receipt = reportedReceipt(context, { paymentId, locationId, kind });
  const names = Object.keys(numbers) as (keyof FiscalNumbers)[];
  if (receipt.status === 'discarded') throw refuseReport('receipt_discarded');
  if (names.some((name) => !numbers[name].trim())) throw refuseReport('receipt_fiscal_numbers_missing');
  // On a first report the numbers are compared with themselves and pass. Later "0010" matches a
  // stored "10", and "000" comes down to "0", but "11" is a conflict.
  const known = receipt.numbers ?? numbers;
  if (names.some((name) => bare(known[name]) !== bare(numbers[name])))
    throw refuseReport('receipt_fiscal_numbers_conflict');
  context.state.printJobs.delete(receipt.id);
  const issuedAt = receipt.issuedAt ?? context.nextInstant();
  return context.state.receipts.put({ ...receipt, status: 'issued', numbers, issuedAt, printerFailure: null });
}

/** From now on nobody can say that it isn't on paper. */
export function recordSentToPrinter(of: OfReceipt, context: CloudContext): ReceiptRecord {
  const receipt = reportedReceipt(context, of);
  // Clearing a 'refused' here makes discardReceipt turn the receipt away, since that takes only a
  // pending one whose printer refused.
  return receipt.status === 'pending' ? context.state.receipts.put({ ...receipt, printerFailure: null }) : receipt;
}

export function recordPrintFailure(
  { failure, ...of }: OfReceipt & { failure: 'refused' | 'uncertain' },
  context: CloudContext,
): ReceiptRecord {
  const receipt = reportedReceipt(context, of);
  return receipt.status === 'issued' ? receipt : context.state.receipts.put({ ...receipt, printerFailure: failure });
}

/** Asks the till that is to print the receipt to print it before the others. */
export function requestUrgentReceipt(
  { paymentId, locationId }: Omit<OfReceipt, 'kind'>,
  context: CloudContext,
): ReceiptRecord {
  const receipt = reportedReceipt(context, { paymentId, locationId, kind: 'sale' });
  const { terminalId } = receipt;
  const urgent = { paymentId, locationId, requestedAt: context.nextInstant() };
  if (terminalId && receipt.status === 'pending') {
    const message = { type: 'receipt_urgent', urgent };
    // The prefix keeps this job apart from the print job, whose id is the bare payment id.
    context.state.printJobs.put({ id: `urgent:${paymentId}`, locationId, terminalId, topic: 'payments', message });
  }
  return receipt;
}
