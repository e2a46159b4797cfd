import { businessDayOf, fiscalDayBoundsUtc } from '../../../../src/domain/time/business-day';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import { sumOf } from '../bill';
import { timeZoneAt } from '../house-time';
import type { FiscalDayCloseRecord, FiscalZReportRecord, PaymentRecord } from '../records';
import { receiptId } from './reports';

export function requirePrinter(
  { state }: CloudContext,
  { locationId, printerId }: { locationId: string; printerId: string },
): void {
  if (state.fiscalPrinters.get(printerId)?.locationId !== locationId) {
    throw refusal('NOT_FOUND', 'fiscal_printer_not_found');
  }
}

export function recordDayClose(
  { id, locationId, printerId, zNumber = null, closedAt }: FiscalDayCloseRecord,
  context: CloudContext,
): FiscalDayCloseRecord {
  requirePrinter(context, { locationId, printerId });
  return context.state.fiscalDayCloses.put({ id, locationId, printerId, zNumber, closedAt });
}

/** One report for each Z of a printer, however often it is read. */
export function recordZReport(input: Omit<FiscalZReportRecord, 'id'>, context: CloudContext): FiscalZReportRecord {
  requirePrinter(context, input);
  return context.state.fiscalZReports.put({ ...input, id: `${input.printerId}:${input.zNumber}` });
}

const amountOf = (payments: readonly PaymentRecord[]) => sumOf(payments.map(({ amountCents }) => amountCents));

/** What came in since the last closure; before the first one ever, since midnight. */
export function fiscalDaySummary({ locationId }: { locationId: string }, { state, clock }: CloudContext) {
  const closes = state.fiscalDayCloses.where('locationId', locationId);
  const lastClose = closes.toSorted((a, b) => (a.closedAt < b.closedAt ? -1 : 1)).at(-1) ?? null;
  const timeZone = timeZoneAt(state, locationId);
  const midnight = fiscalDayBoundsUtc(businessDayOf(clock.now(), timeZone, 0), timeZone).startUtc;
  const periodStartAt = lastClose?.closedAt ?? midnight.toISOString();

  // Whoever had their receipt voided, or never got one, has their money back.
  const isGivenBack = ({ id, status }: PaymentRecord) =>
    status === 'canceled' || state.receipts.get(receiptId({ paymentId: id, kind: 'void' }))?.status === 'issued';
  const payments = state.payments
    .where('locationId', locationId)
    .filter((payment) => payment.createdAt > periodStartAt && !isGivenBack(payment));
  const collected = payments.filter(({ status }) => status === 'completed');
  const receipts = state.receipts
    .where('locationId', locationId)
    .filter(({ kind, issuedAt }) => kind === 'sale' && issuedAt !== null && issuedAt > periodStartAt)
    .filter(({ paymentId }) => !isGivenBack(state.payments.get(paymentId)!));
  const invoices = payments.filter(({ emissionType }) => emissionType === 'invoice');
  return {
    periodStartAt,
    periodStart: lastClose ? 'LAST_CLOSE' : 'MIDNIGHT',
    lastClose,
    collectedCents: amountOf(collected),
    collectedByMethod: [...new Set(collected.map(({ method }) => method))].map((method) => {
      const ofMethod = collected.filter((payment) => payment.method === method);
      return { method, collectedCents: amountOf(ofMethod), count: ofMethod.length };
    }),
    receiptsCount: receipts.length,
    receiptsAmountCents: amountOf(receipts.map(({ paymentId }) => state.payments.get(paymentId)!)),
    invoicesCount: invoices.length,
    invoicesAmountCents: amountOf(invoices),
  };
}
