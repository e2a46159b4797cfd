import { log } from '../../platform/log';
import { noteOwedReceipt } from '../../print/ledger/owed-receipts';
import { DiskError } from '../../store/db/disk-error';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import { readLocalPayment, recordLocalPayment } from '../../store/payments/local-payment';
import { closeOrderIfSettled } from '../../sync/gestures/order/settled-order';
import { recordPaymentCommand } from '../../sync/outbox/commands/order-commands';
import { enqueue } from '../../sync/outbox/queue/enqueue';
import { laneToWaitFor } from '../../sync/outbox/queue/lanes-to-wait-for';
import type { PaymentRecordRequest } from '../rules/record-request';
import { goesIntoDrawer, openTillDrawer } from './cash-drawer';
import type { CheckoutTill } from './checkout-till';
import { printCopyOfPayment } from './courtesy-copy';
import { preparePayment, type PreparedPayment } from './prepared-payment';

type FollowUp = (till: CheckoutTill, payment: PreparedPayment) => void;

/** What follows a payment, in this order, and what is logged when it fails. */
const FOLLOW_UPS: readonly [failure: string, run: FollowUp][] = [
  ['incasso: cassetto non aperto', openDrawer],
  ['incasso: copia di cortesia non chiesta', printCopyOfPayment],
];

export function recordPayment(till: CheckoutTill, request: PaymentRecordRequest): void {
  const payment = preparePayment(till, request);
  const { idempotencyKey: key } = payment.input;
  if (!writeOnce(till, payment)) {
    log.info('incasso: gesto già registrato, niente di nuovo in coda', key);
    return;
  }
  for (const [failure, run] of FOLLOW_UPS) void onceDiskIsWell(() => attempt(failure, run, till, payment));
}

/**
 * The guest has paid: an error that left here would make the operator record it a second time. Only a disk that fails is
 * heard, and then all of it is done again.
 */
function attempt(failure: string, run: FollowUp, till: CheckoutTill, payment: PreparedPayment): void {
  try {
    run(till, payment);
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error(failure, payment.input.idempotencyKey, error);
  }
}

/**
 * The payment, the command that reports it, the receipt that it owes and the end of a bill that it settles, together: a
 * till that goes dark right after prints the receipt when it comes back, and asks nobody twice whose invoice follows. False
 * when the payment was written before.
 */
function writeOnce(till: CheckoutTill, payment: PreparedPayment): boolean {
  const { db } = till;
  const { input, amountCents, card, at, allocation } = payment;
  return db.transaction(() => {
    const { idempotencyKey: id, orderId, locationId, method, emissionType, lotteryCode } = input;
    if (readLocalPayment(db, id)) return false;
    const customerId = input.customerId ?? null;
    const cardTxId = card?.cardTxId ?? null;
    // Also those of an invoice: the next guest's receipt goes on from what is left at each VAT rate.
    const lines = allocation.ok ? allocation.lines : null;
    const facts = { id, orderId, locationId, amountCents, method, emissionType, customerId, cardTxId, lines };
    recordLocalPayment(db, { ...facts, lotteryCode }, at);
    const waitsForLane = customerId === null ? null : laneToWaitFor(db, customerId);
    enqueue(db, recordPaymentCommand({ variables: input, occurredAt: at, waitsForLane }));
    attempt('incasso: emissione locale non riuscita', emitReceipt, till, payment);
    attempt('cassa: saldo dell’ordine non controllato', closeOrder, till, payment);
    return true;
  });
}

const closeOrder: FollowUp = ({ db }, { input }) => closeOrderIfSettled(db, input.orderId);

function openDrawer(till: CheckoutTill, { input }: PreparedPayment): void {
  if (goesIntoDrawer(input.method)) openTillDrawer(till);
}

function emitReceipt({ db, printing }: CheckoutTill, { input, amountCents, at, receipt }: PreparedPayment): void {
  const { id, idempotencyKey: key } = input;
  if (!receipt) return;
  const answer = receipt.ok
    ? printing.emitReceipt(receipt.entry)
    : ({ status: 'skipped', reason: receipt.reason } as const);
  if (answer.status !== 'skipped') return log.info('incasso: documento emesso da questa cassa', key, answer.status);
  log.warn('incasso: documento non emesso da questa cassa', key, answer.reason);
  noteOwedReceipt(db, { id: id ?? key, amountCents, jobAt: at, reason: answer.reason });
}
