import type { RegisterPrebillMode } from '../../domain/register/layout/buttons';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { settledCentsOf } from '../../store/payments/collected-money';
import { orderPaymentHistory } from '../../store/payments/payment-history';
import { hasUnsettledCharge } from '../../store/payments/unsettled-charge';
import { doDiscardOrder } from '../../sync/gestures/order/order-life';
import { withSigner } from '../../sync/outbox/queue/enqueue';
import { liveItems } from '../rules/local-residual';

/** "discard" gives up the order after its sheet; "askDiscard" asks the operator first. */
export type PrebillAction = 'print' | 'discard' | 'askDiscard';

interface ModeRules {
  tap: PrebillAction;
  longPress: PrebillAction | null;
  /** What the checkout does once the operator has armed the discard with a long press; null when there is none. */
  armed: 'discard' | null;
  confirm: 'print' | 'discard';
}

const RULES: Record<RegisterPrebillMode, ModeRules> = {
  ticket: { tap: 'print', longPress: null, armed: null, confirm: 'print' },
  discard: { tap: 'discard', longPress: null, armed: null, confirm: 'discard' },
  combined: { tap: 'print', longPress: 'askDiscard', armed: 'discard', confirm: 'print' },
};

type Mode = RegisterPrebillMode | undefined;

export const prebillActionFor = (mode: Mode, gesture: 'tap' | 'longPress'): PrebillAction | null =>
  RULES[mode ?? 'ticket'][gesture];

export const checkoutPrebillArms = (mode: Mode): boolean => RULES[mode ?? 'ticket'].armed !== null;

export function checkoutPrebillAction(mode: Mode, isArmed: boolean): 'print' | 'discard' {
  const { armed, confirm } = RULES[mode ?? 'ticket'];
  return (isArmed && armed) || confirm;
}

export const PREBILL_DISCARD_PAID_REASON = 'L’ordine ha già un incasso: non si può scartare. Chiudilo dall’incasso.';
export const PREBILL_DISCARD_GONE_REASON = 'L’ordine non è più aperto: non c’è niente da scartare.';

/** Whether nobody has paid, or may still turn out to have paid, for anything on the order. */
export const canDiscardOrder = (db: LocalDb, orderId: string): boolean =>
  orderPaymentHistory(db, orderId).length === 0 &&
  settledCentsOf(db, orderId) === 0 &&
  !hasUnsettledCharge(db, orderId);

/** What is on an order: who approves that it is given up has approved nothing that is ordered afterwards. */
export const orderedLines = (db: LocalDb, orderId: string): string =>
  JSON.stringify(
    liveItems(readItems(db, resolveOrderId(db, orderId) ?? orderId)).map((line) => [
      line.name,
      line.quantity,
      line.unitPriceCents,
    ]),
  );

/** Asks again when the order has changed while somebody made up their mind. */
export async function approveDiscard<Signer extends string>(
  db: LocalDb,
  orderId: string,
  authorize: () => Promise<Signer | null>,
): Promise<Signer | null> {
  for (;;) {
    const asked = orderedLines(db, orderId);
    const signer = await authorize();
    if (signer === null || orderedLines(db, orderId) === asked) return signer;
  }
}

export type PrebillDiscardOutcome =
  | { kind: 'refused'; reason: string }
  | { kind: 'unauthorized' }
  | { kind: 'discarded' };

const refused = (reason: string): PrebillDiscardOutcome => ({ kind: 'refused', reason });

/** Prints the pre-bill and gives up the order. Rejects when the sheet doesn't come out; the order then stays open. */
export async function printPrebillAndDiscard({
  db,
  orderId: askedOrderId,
  printPreBill,
  authorize,
}: {
  db: LocalDb;
  orderId: string;
  printPreBill(orderId: string): void;
  /** Answers who approved it, or null. */
  authorize(request: { gesture: 'discardOrder' }): Promise<string | null>;
}): Promise<PrebillDiscardOutcome> {
  if (!canDiscardOrder(db, askedOrderId)) return refused(PREBILL_DISCARD_PAID_REASON);
  const signer = await approveDiscard(db, askedOrderId, () => authorize({ gesture: 'discardOrder' }));
  if (signer === null) return { kind: 'unauthorized' };

  // While the manager made up their mind the order may have been renamed, closed or paid.
  const orderId = resolveOrderId(db, askedOrderId) ?? askedOrderId;
  if (readOrder(db, orderId)?.status !== OPEN_ORDER_STATUS) return refused(PREBILL_DISCARD_GONE_REASON);
  if (!canDiscardOrder(db, orderId)) return refused(PREBILL_DISCARD_PAID_REASON);
  printPreBill(orderId);
  await onceDiskIsWell(() => withSigner(signer, () => doDiscardOrder(db, orderId)));
  return { kind: 'discarded' };
}
