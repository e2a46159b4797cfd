import { payableDishes, selectableDishes } from '../../../src/domain/payments/checkout/item-picks';
import { paymentModeBlock } from '../../../src/domain/payments/checkout/payment-mode-choice';
import {
  buildRecordPaymentInput,
  type EqualSplitBase,
  type PaymentFormValues,
} from '../../../src/domain/payments/checkout/record-payment-input';
import { deriveEqualSplit } from '../../../src/domain/payments/equal-split';
import { paidByAmount } from '../../../src/domain/payments/past-payments';
import { newId } from '../../../src/platform/random/new-id';
import { orderTotals } from '../../../src/store/orders/order-totals';
import { remainingCentsOf } from '../../../src/store/payments/collected-money';
import { recordLocalPayment } from '../../../src/store/payments/local-payment';
import { orderPaymentHistory, paidItemQuantitiesOf } from '../../../src/store/payments/payment-history';
import { doCloseOrder } from '../../../src/sync/gestures/order/order-life';
import { recordPaymentCommand } from '../../../src/sync/outbox/commands/order-commands';
import { enqueue } from '../../../src/sync/outbox/queue/enqueue';
import { linesOf, type WithOrder } from './at-the-till';
import { HOUSE } from './menu';

interface Charge {
  amountCents: number;
  paid: Partial<PaymentFormValues>;
  equalSplit?: EqualSplitBase;
}

const stillDue = ({ db, order }: WithOrder) => remainingCentsOf(db, order.id, orderTotals(db, order.id).totalCents);

/** Some of the bill or all of it, as the guests want to share it. */
export function takeMoney(at: WithOrder): boolean {
  const due = stillDue(at);
  if (due <= 0) return false;
  const charge = (at.dice.falls(0.5) ? sharedCharge(at, due) : null) ?? { amountCents: due, paid: { mode: 'full' } };
  record(at, charge, due);
  closeIfSettled(at);
  return true;
}

function sharedCharge(at: WithOrder, due: number): Charge | null {
  const { db, dice, order } = at;
  const history = orderPaymentHistory(db, order.id);
  const running = deriveEqualSplit(orderTotals(db, order.id).totalCents, history);
  if (running || dice.falls(0.3))
    return equalShare(running ?? { baseCents: due, parts: dice.between(2, 4), paidParts: 0 }, due);

  const block = paymentModeBlock('items', { equalSplitInProgress: false, paidByAmount: paidByAmount(history) });
  if (block === null && dice.falls(0.6)) return chosenDishes(at, due);
  const amountCents = dice.between(1, due);
  return { amountCents, paid: { mode: 'custom', amountInput: (amountCents / 100).toFixed(2).replace('.', ',') } };
}

function equalShare({ baseCents, parts, paidParts }: EqualSplitBase & { parts: number }, due: number): Charge | null {
  const base = { baseCents, paidParts };
  const paid = { mode: 'equal_split', splitParts: String(parts), partsCovered: '1' } as const;
  const shares = buildRecordPaymentInput('', '', formOf(paid), { idempotencyKey: '', equalSplit: base });
  const amountCents = shares.ok ? shares.input.amountCents! : 0;
  // Somebody at another till may have taken money in between.
  return amountCents > 0 && amountCents <= due ? { amountCents, paid, equalSplit: base } : null;
}

function chosenDishes({ db, dice, order, ...at }: WithOrder, due: number): Charge | null {
  const lines = selectableDishes(linesOf({ db, dice, order, ...at }));
  const payable = payableDishes(lines, paidItemQuantitiesOf(db, order.id)).filter(() => dice.falls(0.5));
  const picks = payable.map(({ dish, available }) => ({ dish, quantity: dice.between(1, available) }));
  const amountCents = picks.reduce((sum, { dish, quantity }) => sum + dish.unitPriceCents * quantity, 0);
  if (amountCents <= 0 || amountCents > due) return null;
  return {
    amountCents,
    paid: { mode: 'items', items: picks.map(({ dish, quantity }) => ({ orderItemId: dish.id, quantity })) },
  };
}

const formOf = (paid: Partial<PaymentFormValues>): PaymentFormValues => ({
  mode: 'full',
  method: 'cash',
  emissionType: 'receipt',
  amountInput: '',
  splitParts: '',
  partsCovered: '',
  items: [],
  customerId: null,
  customerKind: null,
  ...paid,
});

function record({ db, dice, order }: WithOrder, { amountCents, paid, equalSplit }: Charge, due: number): void {
  const id = newId();
  const occurredAt = new Date().toISOString();
  const form = formOf({ ...paid, method: dice.oneOf(['cash', 'card']) });
  const built = buildRecordPaymentInput(order.id, HOUSE, form, {
    idempotencyKey: id,
    paymentId: id,
    chargedAmountCents: amountCents,
    remainingCents: due,
    equalSplit,
  });
  if (!built.ok) throw new Error(`The checkout refuses its own charge: ${built.rule}`);
  const { method } = form;
  const about = { customerId: null, cardTxId: null, lines: null, emissionType: 'receipt' } as const;
  db.transaction(() => {
    recordLocalPayment(db, { id, orderId: order.id, locationId: HOUSE, amountCents, method, ...about }, occurredAt);
    enqueue(db, recordPaymentCommand({ variables: built.input, occurredAt }));
  });
}

/** An order with nothing left to pay leaves the table. */
export function closeIfSettled(at: WithOrder): boolean {
  if (stillDue(at) > 0) return false;
  doCloseOrder(at.db, at.order.id);
  return true;
}
