import { approvalOf, priceChangeIsProtected, removalIsProtected } from '../../accounts/authorize/protected-changes';
import { parsePercentToBasisPoints } from '../../domain/order-lines/order-discount';
import type { OrderItemType } from '../../domain/order-lines/order-item';
import type { KeypadMode } from '../../domain/register/keypad';
import { isOnPaper, isOnSheet } from '../../orders/on-sheet';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { orderTotals } from '../../store/orders/order-totals';
import { resolveOrderId } from '../../store/orders/work-order';
import { readItem, type WorkOrderItem } from '../../store/orders/work-order-item';
import { hasUnknownPayments } from '../../store/payments/collected-money';
import { paidItemQuantitiesOf } from '../../store/payments/payment-history';
import { doApplyDiscount } from '../../sync/gestures/discounts/apply-discount';
import { doUpdateItemQuantity } from '../../sync/gestures/lines/item-quantity';
import { doUpdateItemPrice, PriceChangeRefusedError } from '../../sync/gestures/prices/update-price';
import type { DiscountAmount } from '../../sync/outbox/commands/order-commands';
import { withSigner } from '../../sync/outbox/queue/enqueue';
import { ruleText } from '../../sync/refusals/rule-text';
import type { Approve } from '../actions/clear-order/remove-order-rows';
import { priceChangeRefusalFromCatalog } from './priced-by-option';
import { PRICE_REFUSAL_TEXT } from './price-refusal-text';

/** A number to apply, and what to. */
export interface Typing {
  db: LocalDb;
  orderId: string;
  /** The selected lines, as they were tapped. */
  lineIds: readonly string[];
  digits: string;
  approve: Approve;
}

export type TypingOutcome =
  | { kind: 'done'; notice?: string }
  /** Nobody approved it. */
  | { kind: 'cancelled' }
  | { kind: 'refused'; text: string }
  | { kind: 'failed'; doing: string; error: unknown };

const DONE: TypingOutcome = { kind: 'done' };
const refused = (text: string): TypingOutcome => ({ kind: 'refused', text });

const linesOf = ({ db, lineIds }: Typing): WorkOrderItem[] =>
  lineIds.map((id) => readItem(db, id)).filter((line) => line !== null);

async function changePrices(typing: Typing): Promise<TypingOutcome> {
  const { db, lineIds, approve } = typing;
  const priceCents = Number(typing.digits);
  const rule = priceChangeRefusalFromCatalog(db, lineIds);
  if (rule) return refused(ruleText(rule));
  const changed = linesOf(typing).filter((line) => priceChangeIsProtected(line.unitPriceCents, priceCents));
  const approval = await approve(approvalOf('priceChange', changed));
  if (!approval) return { kind: 'cancelled' };
  try {
    for (const id of lineIds) withSigner(approval.signer, () => doUpdateItemPrice(db, id, priceCents));
    return DONE;
  } catch (error) {
    if (!(error instanceof PriceChangeRefusedError)) return { kind: 'failed', doing: 'cambiare il prezzo', error };
    log.info('cassa: prezzo non cambiato', error.message);
    return refused(PRICE_REFUSAL_TEXT[error.reason]);
  }
}

/** A discount is as many times its amount as its quantity says, and a course is just there. */
const COUNTED_TYPES: readonly OrderItemType[] = ['standard', 'free', 'cover'];

/** Nobody cooks a piece that is added to a dish on an old sheet. */
const ON_SHEET = 'In cucina c’è ancora la quantità di prima: avvisa chi cucina, o ristampa la comanda.';

async function changeQuantities(typing: Typing): Promise<TypingOutcome> {
  const { db, orderId, lineIds, approve } = typing;
  const quantity = Number(typing.digits);
  const lines = linesOf(typing);
  if (!lines.every(({ type }) => COUNTED_TYPES.includes(type))) {
    return refused('Questa riga non ha una quantità da cambiare: scegli un piatto.');
  }
  if (hasUnknownPayments(db, orderId)) return refused(ruleText('payments_unknown'));
  const paid = paidItemQuantitiesOf(db, orderId);
  // Guests who have paid their cover may be joined by others.
  const isPaid = ({ id, type }: WorkOrderItem) => (paid.get(id) ?? 0) > (type === 'cover' ? quantity : 0);
  if (lines.some(isPaid)) return refused(ruleText('item_already_paid'));
  const isOnOldSheet = lines
    .filter(isOnSheet)
    .some((line) => line.quantity < quantity || (line.quantity > quantity && isOnPaper(db, [line])));
  // Guests who leave the table are nobody's dish.
  const fewer = lines.filter(
    (line) => line.type !== 'cover' && line.quantity > quantity && removalIsProtected(line.status),
  );
  const approval = await approve(approvalOf('removeFired', fewer));
  if (!approval) return { kind: 'cancelled' };
  try {
    for (const id of lineIds) withSigner(approval.signer, () => doUpdateItemQuantity(db, id, quantity));
    return isOnOldSheet ? { kind: 'done', notice: ON_SHEET } : DONE;
  } catch (error) {
    return { kind: 'failed', doing: 'cambiare la quantità', error };
  }
}

async function discountPercent(typing: Typing): Promise<TypingOutcome> {
  const percent = parsePercentToBasisPoints(typing.digits);
  return percent.ok ? discount(typing, { percentBasisPoints: percent.basisPoints }) : refused(ruleText(percent.rule));
}

async function discountAmount(typing: Typing): Promise<TypingOutcome> {
  const amountCents = Number(typing.digits);
  const isTooMuch = amountCents > orderTotals(typing.db, typing.orderId).totalCents;
  return isTooMuch ? refused(ruleText('discount_exceeds_total')) : discount(typing, { amountCents });
}

async function discount({ db, orderId, lineIds, approve }: Typing, amount: DiscountAmount): Promise<TypingOutcome> {
  const approval = await approve({ gesture: 'discount' });
  if (!approval) return { kind: 'cancelled' };
  try {
    // The cloud may have renamed the order while somebody was looked for.
    const on = { orderId: resolveOrderId(db, orderId) ?? orderId };
    const outcome = withSigner(approval.signer, () => doApplyDiscount(db, { ...on, ...amount }));
    if (!outcome.ok) return refused(ruleText(outcome.rule));
    return lineIds.length > 0 ? { kind: 'done', notice: 'Vale su tutto l’ordine, anche con le righe scelte.' } : DONE;
  } catch (error) {
    return { kind: 'failed', doing: 'applicare lo sconto', error };
  }
}

/** What a typed number does under each mode. */
export const APPLY_TYPING: Record<KeypadMode, (typing: Typing) => Promise<TypingOutcome>> = {
  amount: changePrices,
  quantity: changeQuantities,
  percent: discountPercent,
  discount: discountAmount,
};
