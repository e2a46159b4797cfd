import { log } from '../../store/log';
import { orderTotals } from '../../store/orders/order-totals';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { readLocalPayment, recordLocalPayment, type ReceiptWireLine } from '../../store/payments/local-payment';
import { recordPaymentCommand } from '../../sync/outbox/commands/order-commands';
import { enqueue } from '../../sync/outbox/queue/enqueue';
import { laneToWaitFor } from '../../sync/outbox/queue/lanes-to-wait-for';
import { allocateLocalPayment, type LocalAllocation } from '../rules/local-allocation';
import { buildLocalReceiptJob, type LocalReceiptJob } from '../rules/local-receipt-job';
import type { PaymentRecordRequest } from '../rules/record-request';
import { goesIntoDrawer, tillOpensDrawer } from './cash-drawer';
import type { CheckoutTill } from './checkout-till';
import { printCopyOfPayment } from './courtesy-copy';
import { documentOutlook } from './document-outlook';
import { closeOrderIfSettled } from './order-money';

export function recordPayment(till: CheckoutTill, request: PaymentRecordRequest): void {
  const { db, locationId } = till;
  const { idempotencyKey: key, orderId, method } = request.input;
  const at = till.now().toISOString();
  const allocation = allocate(till, request);
  const receipt = ownReceipt(till, request, allocation, at);

  if (!writeOnce(till, request, at, receipt?.ok && allocation.ok ? allocation.lines : null)) {
    log.info('incasso: gesto già registrato, niente di nuovo in coda', key);
    return;
  }

  // From here on the money is in the books: an error must not make the operator record it a second time.
  const followUps: [failure: string, run: () => void][] = [
    [
      'incasso: cassetto non aperto',
      () => {
        if (goesIntoDrawer(method) && tillOpensDrawer(db, locationId)) till.openCashDrawer();
      },
    ],
    ['incasso: emissione locale non riuscita', () => receipt && emit(till, key, receipt)],
    ['cassa: saldo dell’ordine non controllato', () => closeOrderIfSettled(db, orderId)],
    [
      'incasso: copia di cortesia non chiesta',
      () => {
        if (request.copy !== false) copyFor(till, request, at, allocation);
      },
    ],
  ];
  for (const [failure, run] of followUps) {
    try {
      run();
    } catch (error) {
      log.error(failure, key, error);
    }
  }
}

function allocate({ db }: CheckoutTill, { input, amountCents }: PaymentRecordRequest): LocalAllocation {
  const { orderId, mode, items } = input;
  const remainingCents = remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents);
  return allocateLocalPayment(db, { orderId, mode, amountCents, items, remainingCents });
}

/** Null when somebody else makes the document. */
function ownReceipt(
  till: CheckoutTill,
  { input, document, amountCents }: PaymentRecordRequest,
  allocation: LocalAllocation,
  at: string,
): LocalReceiptJob | null {
  if (!documentOutlook(till, document, input.orderId, input.deliveryNote === true).emitsHere) return null;
  if (!allocation.ok) return allocation;
  const { id: paymentId = null, locationId, method, customerId = null, lotteryCode = null } = input;
  const facts = { paymentId, locationId, amountCents, method, at, customerId, lotteryCode };
  return buildLocalReceiptJob(till.db, facts, allocation.lines);
}

/** The payment and the command that reports it, together. False when the payment was written before. */
const writeOnce = (
  { db }: CheckoutTill,
  { input, amountCents, card }: PaymentRecordRequest,
  at: string,
  lines: readonly ReceiptWireLine[] | null,
): boolean =>
  db.transaction(() => {
    const { idempotencyKey: id, orderId, locationId, method, emissionType, lotteryCode } = input;
    if (readLocalPayment(db, id)) return false;
    const customerId = input.customerId ?? null;
    const cardTxId = card?.cardTxId ?? null;
    const payment = { id, orderId, locationId, amountCents, method, emissionType, customerId, cardTxId, lines };
    recordLocalPayment(db, { ...payment, lotteryCode }, at);
    const waitsForLane = customerId === null ? null : laneToWaitFor(db, customerId);
    enqueue(db, recordPaymentCommand({ variables: input, occurredAt: at, waitsForLane }));
    return true;
  });

function emit({ printing }: CheckoutTill, key: string, receipt: LocalReceiptJob): void {
  if (!receipt.ok) {
    log.info('incasso: documento non emesso da questa cassa', key, receipt.reason);
    return;
  }
  const answer = printing.emitReceipt(receipt.entry);
  if (answer.status === 'skipped') log.warn('incasso: emissione locale saltata', key, answer.reason);
  else log.info('incasso: documento emesso da questa cassa', key, answer.status);
}

function copyFor(till: CheckoutTill, request: PaymentRecordRequest, at: string, allocation: LocalAllocation): void {
  if (!allocation.ok) log.info('incasso: copia senza ripartizione', request.input.idempotencyKey, allocation.reason);
  printCopyOfPayment(till, { ...request, at, lines: allocation.ok ? allocation.lines : null });
}
