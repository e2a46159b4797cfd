import { callOnce, sameUntilAnswered } from '../../api/call-once';
import { serverAnswered, type GraphqlExecutor } from '../../api/graphql-executor';
import { PosPayWithGiftCardDocument, type PayWithGiftCardInput } from '../../api/operations/payments/vouchers';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { hasUnknownPayments } from '../../store/payments/collected-money';
import { markPaymentSynced, readLocalPayment, recordLocalPayment } from '../../store/payments/local-payment';
import { readServerOrderPayments } from '../../store/payments/server-payments';
import { houseInstant } from '../../store/server-clock';
import { tillInstant } from '../../store/till-time';
import { pullOrder } from '../../sync/pull/pull-orders';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import { loyaltyErrorText } from '../loyalty/loyalty-error-text';
import { closeOrderIfSettled } from '../../sync/gestures/order/settled-order';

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
  onWait?: () => void,
): Promise<GiftCardOutcome> {
  const { locationId, orderId, amountCents } = input;
  const reread = () =>
    onceDiskIsWell(async () => {
      await pullOrder(executor, db, locationId, orderId);
      await pullOrderPayments(executor, db, locationId, orderId);
    }, onWait);
  const { command, answered } = sameUntilAnswered(JSON.stringify(input));
  const paid = async (): Promise<GiftCardOutcome> => {
    answered();
    await onceDiskIsWell(() => closeOrderIfSettled(db, orderId), onWait);
    return { kind: 'paid' };
  };
  const listedGifts = () =>
    (readServerOrderPayments(db, orderId) ?? []).filter(
      (payment) => payment.method === 'giftCard' && payment.amountCents === amountCents,
    );

  const { known, knewAll } = await onceDiskIsWell(() => ({
    known: new Set(listedGifts().map(({ id }) => id)),
    knewAll: !hasUnknownPayments(db, orderId),
  }));
  try {
    const { payWithGiftCard } = await callOnce(executor, PosPayWithGiftCardDocument, { input }, command);
    await onceDiskIsWell(() => notePayment(db, input, payWithGiftCard.id), onWait);
  } catch (error) {
    const refused: GiftCardOutcome = { kind: 'refused', text: loyaltyErrorText(error) };
    if (serverAnswered(error)) {
      answered();
      return refused;
    }
    try {
      await reread();
    } catch (failure) {
      log.error('gift card: pagamento senza risposta, ordine non riletto', failure);
      return { kind: 'unknown' };
    }
    // One that was paid before this may only have been listed now.
    const found = await onceDiskIsWell(() =>
      listedGifts().filter(({ id }) => !known.has(id) && readLocalPayment(db, id) === null),
    );
    if (found.length === 0) return refused;
    if (!knewAll) return { kind: 'unknown' };
    return paid();
  }
  await reread().catch((error: unknown) => log.warn('fidelity: ordine non riletto dopo la chiamata', error));
  return paid();
}

/** Until the cloud's own list comes, the order must not ask for money that it has got. */
function notePayment(db: LocalDb, { locationId, orderId, amountCents }: PayWithGiftCardInput, id: string): void {
  const facts = { id, orderId, locationId, amountCents, method: 'giftCard', emissionType: 'receipt' } as const;
  db.transaction(() => {
    recordLocalPayment(db, { ...facts, customerId: null, cardTxId: null, lines: null }, houseInstant());
    markPaymentSynced(db, id, id, tillInstant(db));
  });
}
