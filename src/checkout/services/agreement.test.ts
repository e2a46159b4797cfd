import { afterEach, expect, it, vi } from 'vitest';
import { seededRandom } from '../../../dev/cloud/seeded-random';
import { payableDishes, selectableDishes } from '../../domain/payments/checkout/item-picks';
import type { PrintReceiptPayload } from '../../domain/payments/receipt-job/payload';
import { log } from '../../platform/log';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder } from '../../store/orders/work-order';
import { readItems } from '../../store/orders/work-order-item';
import { paidItemQuantitiesOf } from '../../store/payments/payment-history';
import { doApplyDiscount } from '../../sync/gestures/discounts/apply-discount';
import { pullOrder } from '../../sync/pull/pull-orders';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import { readBill } from '../dialog/bill';
import { modeUnavailableReason } from '../rules/amount-modes';
import type { AmountValues } from '../rules/checkout-opening';
import { openCheckout, type Checkout } from './checkout-fixture';
import { equalSplitOf } from './order-money';

type UpTo = (most: number) => number;

/** Guests pay as they like: all of it, a sum, an equal part or their own dishes. */
function nextPayment({ db }: Checkout, orderId: string, remainingCents: number, upTo: UpTo): Partial<AmountValues> {
  const split = equalSplitOf(db, orderId, orderTotals(db, orderId).totalCents);
  const mode = (['full', 'custom', 'equal_split', 'items', 'items'] as const)[upTo(5) - 1]!;
  if (modeUnavailableReason(mode, readBill(db, orderId))) return { mode: 'full' };
  const payable = payableDishes(selectableDishes(readItems(db, orderId)), paidItemQuantitiesOf(db, orderId));
  const items = payable
    .filter(() => upTo(2) === 1)
    .map(({ dish, available }) => ({ orderItemId: dish.id, quantity: upTo(available) }));
  if (mode === 'items' && items.length === 0) return { mode: 'full' };
  return {
    mode,
    items,
    amountInput: String(upTo(remainingCents) / 100),
    splitParts: String(split?.parts ?? 1 + upTo(4)),
    partsCovered: '1',
  };
}

const grossByRate = (lines: readonly { vatRate: number; grossCents: number }[]) => {
  const sums: Record<number, number> = {};
  for (const { vatRate, grossCents } of lines) sums[vatRate] = (sums[vatRate] ?? 0) + grossCents;
  return sums;
};

afterEach(() => void vi.useRealTimers());

it.each(Array.from({ length: 20 }, (_, seed) => seed))(
  'till and cloud agree to the cent on every payment of a bill, and on its receipt (seed %i)',
  async (seed) => {
    vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-03-06T19:00:00.000Z') });
    vi.spyOn(log, 'info').mockReturnValue();
    const checkout = await openCheckout();
    const { db, services, cloud } = checkout;
    const random = seededRandom(seed);
    const upTo: UpTo = (most) => 1 + Math.floor(random() * most);

    const orderId = checkout.open();
    for (let lines = 1 + upTo(6); lines > 0; lines--) {
      checkout.sell(orderId, `Piatto ${lines}`, upTo(3000), [400, 1000, 2200][upTo(3) - 1], upTo(4));
    }
    if (upTo(2) === 1) {
      const half = Math.floor(orderTotals(db, orderId).totalCents / 2);
      doApplyDiscount(db, {
        orderId,
        ...(upTo(2) === 1 ? { percentBasisPoints: upTo(5000) } : { amountCents: upTo(half) }),
      });
    }
    const { totalCents } = orderTotals(db, orderId);

    while (readOrder(db, orderId)!.status === 'open') {
      vi.advanceTimersByTime(1000);
      const remainingCents = services.remainingCents(orderId, totalCents);
      const payment = checkout.request(orderId, nextPayment(checkout, orderId, remainingCents, upTo));
      if (payment.amountCents > remainingCents) continue;
      services.recordPayment(payment);
      if (upTo(2) === 1) continue;

      vi.advanceTimersByTime(1000);
      expect(await checkout.send()).toBe(0);
      vi.advanceTimersByTime(1000);
      await pullOrder(checkout.executor, db, 'porto', orderId);
      await pullOrderPayments(checkout.executor, db, 'porto', orderId);
      expect(services.remainingCents(orderId, totalCents)).toBe(totalCents - checkout.serverOrder(orderId)!.paidCents);
    }

    expect(await checkout.send()).toBe(0);
    expect(checkout.serverOrder(orderId)).toMatchObject({ status: 'closed', totalCents, paidCents: totalCents });
    const paidBy = cloud.state.payments.where('orderId', orderId).map(({ id }) => id);
    expect(checkout.receipts.map(({ id }) => id).sort()).toEqual(paidBy.sort());
    for (const { id, payload } of checkout.receipts) {
      const { document } = JSON.parse(payload) as PrintReceiptPayload;
      const payment = cloud.state.payments.get(id)!;
      expect(document.amountCents).toBe(payment.amountCents);
      expect(grossByRate(document.lines)).toEqual(grossByRate(payment.lines));
    }
  },
);
