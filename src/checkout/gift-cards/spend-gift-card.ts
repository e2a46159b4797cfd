import { serverAnswered } from '../../api/graphql-executor';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosPayWithGiftCardDocument, type PayWithGiftCardInput } from '../../api/operations/payments/vouchers';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { readOrder } from '../../store/orders/work-order';
import {
  readServerOrderPayments,
  replaceServerOrderPayments,
  type ServerOrderPayment,
} from '../../store/payments/server-payments';
import { tillInstant } from '../../store/till-time';
import { pullOrder } from '../../sync/pull/pull-orders';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import { loyaltyErrorText } from '../loyalty/loyalty-error-text';
import { once } from '../loyalty/once';
import { closeOrderIfSettled } from '../services/order-money';

export type GiftCardOutcome =
  | { kind: 'paid' }
  | { kind: 'refused'; text: string }
  /** The card may have paid, and nobody can be asked. */
  | { kind: 'unknown' };

/**
 * Pays an order, or part of it, with a gift card. The cloud takes the money off the card and records the payment, so the
 * till only reads what became of the order.
 */
export async function spendGiftCard(
  db: LocalDb,
  executor: GraphqlExecutor,
  input: PayWithGiftCardInput,
): Promise<GiftCardOutcome> {
  const { locationId, orderId, amountCents } = input;
  const reread = async () => {
    await pullOrder(executor, db, locationId, orderId);
    await pullOrderPayments(executor, db, locationId, orderId);
  };
  const known = new Set(listed(db, orderId).map(({ id }) => id));
  let paymentId: string;
  try {
    paymentId = (await executor.execute(PosPayWithGiftCardDocument, { input }, once())).payWithGiftCard.id;
  } catch (error) {
    const refused: GiftCardOutcome = { kind: 'refused', text: loyaltyErrorText(error) };
    if (serverAnswered(error)) return refused;
    try {
      await reread();
    } catch (failure) {
      log.error('gift card: pagamento senza risposta, ordine non riletto', failure);
      return { kind: 'unknown' };
    }
    const isNew = ({ id, method, amountCents: cents }: ServerOrderPayment) =>
      !known.has(id) && method === 'giftCard' && cents === amountCents;
    if (!listed(db, orderId).some(isNew)) return refused;
    closeOrderIfSettled(db, orderId);
    return { kind: 'paid' };
  }
  try {
    await reread();
  } catch (error) {
    log.warn('fidelity: ordine non riletto dopo la chiamata', error);
    notePayment(db, orderId, { id: paymentId, amountCents });
  }
  closeOrderIfSettled(db, orderId);
  return { kind: 'paid' };
}

const listed = (db: LocalDb, orderId: string) => readServerOrderPayments(db, orderId) ?? [];

/** Until the cloud's own list comes, the order must not ask for money that it has got. */
function notePayment(db: LocalDb, orderId: string, paid: Pick<ServerOrderPayment, 'id' | 'amountCents'>): void {
  const payments = listed(db, orderId);
  // Without a list, what others have paid is known as a sum alone, and a list of one payment would hide it.
  const isSumAlone = readServerOrderPayments(db, orderId) === null && (readOrder(db, orderId)?.paidCents ?? 0) > 0;
  if (isSumAlone || payments.some(({ id }) => id === paid.id)) return;
  const now = tillInstant(db);
  const payment: ServerOrderPayment = {
    ...paid,
    method: 'giftCard',
    mode: 'custom',
    status: 'completed',
    emissionType: 'receipt',
    createdAt: now,
    idempotencyKey: null,
    splitParts: null,
    partsCovered: null,
    items: [],
  };
  replaceServerOrderPayments(db, orderId, [...payments, payment], now);
}
