import { markPaymentSynced } from '../../../store/payments/local-payment';
import { tillInstant } from '../../../store/till-time';
import { markDone } from '../../outbox/queue/command-moves';
import { applyHeldIfSettled } from '../../snapshots/held-snapshots';
import { paymentKeyOf } from '../payment-key';
import { answeredId, type AnswerReading } from './accepted';

export const readPaymentAnswer: AnswerReading = (accepted) => {
  const { db, command } = accepted;
  const serverPaymentId = answeredId(accepted, 'a payment');
  const paymentId = paymentKeyOf(command.variables);
  db.transaction(() => {
    markDone(db, command.id);
    if (paymentId) markPaymentSynced(db, paymentId, serverPaymentId, tillInstant(db));
    applyHeldIfSettled(db, command.orderId);
  });
  return 'sent';
};
