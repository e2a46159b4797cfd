/*
 * Plays random bills on a till and checks that the cloud counts the same money. Each seed sells
 * some dishes, perhaps with a discount, then pays the bill bit by bit with payments made up by
 * nextPayment, while sending and pulling happen only now and then. After each exchange the sum due
 * is compared; once the bill is closed, receipts and cloud payments are matched by id, amount,
 * gross per rate and line names. The draws come from the seeded dice and the date is faked, so a
 * failing seed can be run again by its number.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { createDice, type Dice } from '../../../dev/soak/clockwork/dice';
import { dishOf } from '../../../dev/soak/people/menu';
import type { PrintReceiptPayload } from '../../domain/payments/receipt-job/payload';
import { log } from '../../platform/log';
import { readProducts } from '../../store/catalogue/readers/products';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { doApplyDiscount } from '../../sync/gestures/discounts/apply-discount';
import { doAddOrderItem } from '../../sync/gestures/lines/add-item';
import { pullOrder } from '../../sync/pull/pull-orders';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import { readBill } from '../dialog/bill';
import { modeUnavailableReason } from '../rules/amount-modes';
import type { AmountValues } from '../rules/checkout-opening';
import { openCheckout, type Checkout } from './checkout-fixture';
import { equalSplitOf } from './order-money';

/** Guests pay as they like: all of it, a sum, an equal part or their own dishes. */
function nextPayment({ db }: Checkout, orderId: string, remainingCents: number, dice: Dice): Partial<AmountValues> {
  // A bill that is already being split keeps its number of parts; otherwise 2 to 5 are drawn.
  const split = equalSplitOf(db, orderId, orderTotals(db, orderId).totalCents);
  // "items" stands twice, which gives it two chances in five.
  const mode = dice.oneOf(['full', 'custom', 'equal_split', 'items', 'items'] as const);
  if (modeUnavailableReason(mode, readBill(db, orderId))) return { mode: 'full' };
  const items = readBill(db, orderId)
    .dishes.filter(() => dice.falls(0.5))
    .map(({ dish, available }) => ({ orderItemId: dish.id, quantity: dice.between(1, available) }));
  // Each dish is picked with even odds, so none may be; a form for dishes needs at least one, and
  // the whole rest is paid instead.
  if (mode === 'items' && items.length === 0) return { mode: 'full' };
  return {
    mode,
    items,
    amountInput: String(dice.between(1, remainingCents) / 100),
    splitParts: String(split?.parts ?? dice.between(2, 5)),
    partsCovered: '1',
  };
}

/**
 * Adds up the lines of each rate, so that their order doesn't matter: 600 and 250 cents at 1000
 * basis points give 850.
 */
const grossByRate = (lines: readonly { vatRate: number; grossCents: number }[]) => {
  const sums: Record<number, number> = {};
  for (const { vatRate, grossCents } of lines) sums[vatRate] = (sums[vatRate] ?? 0) + grossCents;
  return sums;
};

const namesOf = (lines: readonly { description: string }[]) => lines.map(({ description }) => description).sort();

afterEach(() => void vi.useRealTimers());

it.each(Array.from({ length: 20 }, (_, seed) => seed))(
  'till and cloud agree to the cent on every payment of a bill, and on its receipt (seed %i)',
  async (seed) => {
    // Only Date is faked. Real timers keep running, so asynchronous work that waits for one still
    // finishes.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-06T19:00:00.000Z') });
    vi.spyOn(log, 'info').mockReturnValue();
    const checkout = await openCheckout();
    const { db, services, cloud } = checkout;
    const dice = createDice(seed);

    const orderId = checkout.open();
    const card = readProducts(db, 'porto').filter(({ type }) => type === 'standard');
    const order = () =>
      doAddOrderItem(db, { ...dishOf(dice.oneOf(card), dice), orderId, quantity: dice.between(1, 4) });
    for (let lines = dice.between(2, 7); lines > 0; lines--) order();
    // Not everything is taxed like food.
    checkout.sell(orderId, 'Da asporto', dice.between(1, 3000), dice.oneOf([400, 2200]), dice.between(1, 4));
    if (dice.falls(0.5)) {
      // A fixed discount stops at half of the total, 1000 cents of 2001, and a percentage at 5000
      // basis points, so something is left to pay.
      const half = Math.floor(orderTotals(db, orderId).totalCents / 2);
      doApplyDiscount(db, {
        orderId,
        ...(dice.falls(0.5) ? { percentBasisPoints: dice.between(1, 5000) } : { amountCents: dice.between(1, half) }),
      });
    }
    const total = () => orderTotals(db, orderId).totalCents;

    // Goes on until a recorded payment closes the order on the till itself, whether or not the
    // cloud has heard of it.
    while (readOrder(db, orderId)!.status === 'open') {
      // The faked date stands still by itself; moving it gives successive steps different times.
      vi.advanceTimersByTime(1000);
      if (dice.falls(0.2)) order();
      const remainingCents = services.remainingCents(orderId, total());
      const payment = checkout.request(orderId, nextPayment(checkout, orderId, remainingCents, dice));
      // After a discount the picked dishes can cost more than is due. Such a payment is dropped
      // and another one is drawn.
      if (payment.amountCents > remainingCents) continue;
      services.recordPayment(payment);
      // Half of the payments stay unsent for now, so that several can pile up before the next
      // exchange.
      if (dice.falls(0.5)) continue;

      vi.advanceTimersByTime(1000);
      expect(await checkout.send()).toBe(0);
      vi.advanceTimersByTime(1000);
      await pullOrder(checkout.executor, db, 'porto', orderId);
      await pullOrderPayments(checkout.executor, db, 'porto', orderId);
      // Right after an exchange, what the till still asks for must be its total less what the
      // server counts as paid.
      expect(services.remainingCents(orderId, total())).toBe(total() - checkout.serverOrder(orderId)!.paidCents);
    }

    // Payments made since the last exchange go out here, before the final comparison.
    expect(await checkout.send()).toBe(0);
    expect(checkout.serverOrder(orderId)).toMatchObject({
      status: 'closed',
      totalCents: total(),
      paidCents: total(),
    });
    const paidBy = cloud.state.payments.where('orderId', orderId).map(({ id }) => id);
    // Whole lists of ids are compared, so a payment without a receipt fails, and so does a receipt
    // printed twice.
    expect(checkout.receipts.map(({ id }) => id).sort()).toEqual(paidBy.sort());
    for (const { id, payload } of checkout.receipts) {
      const { document } = JSON.parse(payload) as PrintReceiptPayload;
      const payment = cloud.state.payments.get(id)!;
      expect(document.amountCents).toBe(payment.amountCents);
      expect(grossByRate(document.lines)).toEqual(grossByRate(payment.lines));
      expect(namesOf(document.lines)).toEqual(namesOf(payment.lines));
    }
  },
);
