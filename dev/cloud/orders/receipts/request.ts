import type { CloudContext } from '../../context';
import type { CustomerRecord } from '../../customers/records';
import { terminalAt } from '../../devices/claims';
import { fiscalIdOf } from '../payments/paying-customer';
import { refusePayment, type RecordPayment } from '../payments/payment-input';
import type { PaymentRecord } from '../records';

/** Below a euro the lottery takes no part. */
const LOTTERY_FROM_CENTS = 100;

/** The till that took the money prints the receipt if it drives a fiscal printer; the fiscal hub does it for the others. */
export function printingTill(
  { state }: Pick<CloudContext, 'state'>,
  locationId: string,
  payingTill: string | null,
): string | null {
  const hub = state.locationHubs.get(locationId)?.fiscalHubTerminalId ?? null;
  const printers = state.fiscalPrinters.where('locationId', locationId).filter(({ enabled }) => enabled);
  return printers.some(({ terminalId }) => (terminalId ?? hub) === payingTill) ? payingTill : hub;
}

export function requestReceipt(
  context: CloudContext,
  { id: paymentId, locationId, amountCents, method, lines, createdAt }: PaymentRecord,
  { terminalId: payingTill = null, lotteryCode }: RecordPayment,
  customer: CustomerRecord | null,
): void {
  const { state } = context;
  const provider = state.locations.get(locationId)!.receiptProvider;
  if (payingTill) terminalAt(context, locationId, payingTill);
  if (lotteryCode && !/^[A-Z0-9]{8}$/.test(lotteryCode)) throw refusePayment('lottery_code_invalid');
  if (!provider) return;

  const printed = provider === 'physical_printer';
  const terminalId = printed ? printingTill(context, locationId, payingTill) : null;
  state.receipts.put({
    id: paymentId,
    paymentId,
    locationId,
    kind: 'sale',
    provider,
    status: printed ? 'pending' : 'issued',
    terminalId,
    issuedAt: printed ? null : createdAt,
    numbers: null,
    printerFailure: null,
    digitalCopyUrl: null,
  });
  if (!terminalId) return;
  const playsLottery = lotteryCode && amountCents >= LOTTERY_FROM_CENTS;
  state.printJobs.put({
    id: paymentId,
    locationId,
    terminalId,
    topic: 'payments',
    // A till that has printed the receipt by itself knows it by this id, and prints nothing twice.
    message: {
      action: 'print_receipt',
      paymentId,
      locationId,
      correlationId: paymentId,
      timestamp: createdAt,
      document: {
        amountCents,
        method,
        emitterFiscalId: null,
        customerFiscalId: customer && !playsLottery ? fiscalIdOf(customer) : null,
        ...(playsLottery && { lotteryCode }),
        lines,
      },
      ...(payingTill && { paymentTerminalId: payingTill }),
    },
  });
}
