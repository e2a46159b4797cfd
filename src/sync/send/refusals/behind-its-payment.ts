import type { LocalDb } from '../../../store/local-db';
import { readLocalPayment, type LocalPayment } from '../../../store/payments/local-payment';
import { markRetry, markUnanswered } from '../../outbox/queue/command-moves';
import { canStillLeave } from '../../outbox/queue/next-sendable';
import { queuedInLane } from '../../outbox/queue/outbox-queries';
import { paymentKeyOf } from '../payment-key';
import type { ReceiptUploadTarget } from '../receipt-upload-target';
import type { SendOutcome } from '../send-outcome';
import type { Refusal } from './refusal';

/** Whether the cloud hasn't heard yet of the payment that the document is for. */
export const hasOutrunItsPayment = (db: LocalDb, target: ReceiptUploadTarget | null): boolean =>
  unsyncedPaymentOf(db, target) !== null;

/**
 * A printer is faster than the queue, so its report may arrive before the payment. It goes round again, uncounted, while
 * the payment is on its way; behind a payment that is stuck, it runs out of attempts and shows up beside it.
 */
export function retryBehindItsPayment(
  { db, command, error }: Refusal,
  target: ReceiptUploadTarget | null,
): SendOutcome {
  const payment = unsyncedPaymentOf(db, target);
  const putBack = payment && isOnItsWay(db, payment) ? markUnanswered : markRetry;
  putBack(db, command.id, error.message);
  return 'retried';
}

function unsyncedPaymentOf(db: LocalDb, target: ReceiptUploadTarget | null): LocalPayment | null {
  const payment = target && readLocalPayment(db, target.subjectId);
  return payment?.syncedAt === null ? payment : null;
}

const isOnItsWay = (db: LocalDb, { id, orderId }: LocalPayment): boolean =>
  queuedInLane(db, orderId).some(
    (command) =>
      command.kind === 'recordPayment' && paymentKeyOf(command.variables) === id && canStillLeave(db, command.id),
  );
