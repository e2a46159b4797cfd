import { receiptCustomerFiscalId } from '../../domain/fiscal-identity/receipt-customer';
import type { ReceiptWireLine } from '../../domain/payments/allocation/receipt-line';
import { lotterySentToPrinter } from '../../domain/payments/checkout/lottery-code';
import type { PaymentMethod } from '../../domain/payments/payment-vocabulary';
import type { PrintReceiptPayload } from '../../domain/payments/receipt-job/payload';
import { readCustomer } from '../../store/customers/customers';
import type { LocalDb } from '../../store/local-db';
import { refused, type Refused } from './local-residual';

/** A receipt as the print stack takes it. */
export interface ReceiptEntry {
  /** The payment's: the cloud offers the same receipt under it, and it prints once. */
  id: string;
  kind: 'receipt';
  subjectId: string;
  amountCents: number;
  /** The text of a `PrintReceiptPayload`. */
  payload: string;
  jobAt: string;
  error: null;
}

export interface ReceiptFacts {
  /** Under which the cloud publishes the payment. */
  paymentId: string | null;
  locationId: string;
  amountCents: number;
  method: PaymentMethod;
  /** When the money was taken. */
  at: string;
  customerId: string | null;
  lotteryCode: string | null;
}

export type LocalReceiptJob = { ok: true; entry: ReceiptEntry; lines: readonly ReceiptWireLine[] } | Refused;

/** The receipt of a payment, for this till to print. */
export function buildLocalReceiptJob(
  db: LocalDb,
  { paymentId, locationId, amountCents, method, at, customerId, lotteryCode }: ReceiptFacts,
  lines: ReceiptWireLine[],
): LocalReceiptJob {
  if (!paymentId) return refused("l'incasso non porta l'identificativo con cui il server lo pubblicherà");
  const playsLottery = lotteryCode !== null && lotterySentToPrinter(amountCents);
  const job: PrintReceiptPayload = {
    action: 'print_receipt',
    paymentId,
    locationId,
    correlationId: paymentId,
    timestamp: at,
    document: {
      amountCents,
      method,
      emitterFiscalId: null,
      customerFiscalId: playsLottery || customerId === null ? null : fiscalIdOf(db, locationId, customerId),
      ...(playsLottery && { lotteryCode }),
      lines,
    },
  };
  const payload = JSON.stringify(job);
  const subject = { id: paymentId, kind: 'receipt', subjectId: paymentId } as const;
  return { ok: true, entry: { ...subject, amountCents, payload, jobAt: at, error: null }, lines };
}

function fiscalIdOf(db: LocalDb, locationId: string, customerId: string) {
  const customer = readCustomer(db, locationId, customerId);
  const fiscalId = customer && !customer.isLite ? receiptCustomerFiscalId(customer) : null;
  return fiscalId?.ok ? fiscalId.id : null;
}
