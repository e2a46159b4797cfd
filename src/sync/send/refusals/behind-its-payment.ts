import type { LocalDb } from '../../../store/local-db';
import { readLocalPayment, type LocalPayment } from '../../../store/payments/local-payment';
import { readPaymentCommands } from '../../../store/payments/payment-commands';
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
 * the payment is on its way. While somebody has to say what becomes of the money it comes back more and more seldom, and
 * never runs out of attempts: one question is enough.
 */
export function retryBehindItsPayment(
  { db, command, error }: Refusal,
  target: ReceiptUploadTarget | null,
): SendOutcome {
  const payment = unsyncedPaymentOf(db, target);
  const isPatient = command.attempts >= ATTEMPTS_BESIDE_QUESTION;
  const waits = payment && (isOnItsWay(db, payment) || (isPatient && isUndecided(db, payment)));
  const putBack = waits ? markUnanswered : markRetry;
  putBack(db, command.id, error.message);
  return 'retried';
}

/** By then the report comes back twice a minute. */
const ATTEMPTS_BESIDE_QUESTION = 6;

function unsyncedPaymentOf(db: LocalDb, target: ReceiptUploadTarget | null): LocalPayment | null {
  const payment = target && readLocalPayment(db, target.subjectId);
  return payment?.syncedAt === null ? payment : null;
}

const isOnItsWay = (db: LocalDb, { id, orderId }: LocalPayment): boolean =>
  queuedInLane(db, orderId).some(
    (command) =>
      command.kind === 'recordPayment' && paymentKeyOf(command.variables) === id && canStillLeave(db, command.id),
  );

const isUndecided = (db: LocalDb, { id, orderId }: LocalPayment): boolean =>
  readPaymentCommands(db, orderId).some(({ input, state }) => input.idempotencyKey === id && state !== 'discarded');
