import { describe, expect, it, vi } from 'vitest';
import { log } from '../../platform/log';
import { orderTotals } from '../../store/orders/order-totals';
import { openCheckout } from '../services/checkout-fixture';
import { applyCoupon, redeemReward } from './cloud-discounts';
import { loyaltyErrorText } from './loyalty-error-text';

/** A bill of 20 euros of a guest with 240 points. */
async function openBill() {
  vi.spyOn(log, 'info').mockReturnValue();
  const till = await openCheckout();
  const { db, cloud, sender } = till;
  const orderId = till.open();
  till.sell(orderId, 'Focaccia', 2000);
  await till.send();
  cloud.state.orders.put({ ...cloud.state.orders.get(orderId)!, customerId: 'cliente-1' });
  const onChanged = vi.fn();
  const on = { db, executor: sender, onChanged };
  const order = { locationId: 'porto', orderId };
  return {
    ...till,
    onChanged,
    reward: () => redeemReward(on, { ...order, rewardId: 'premio-dolce' }),
    coupon: (code: string) => applyCoupon(on, { ...order, code }),
    points: () => cloud.state.points.get('cliente-1')!.balance,
    totalCents: () => orderTotals(db, orderId).totalCents,
  };
}

it('takes points and coupons off the bill', async () => {
  const bill = await openBill();
  await bill.reward();
  expect(bill.totalCents()).toBe(1400);
  await bill.coupon('BENVENUTO');
  expect(bill.totalCents()).toBe(900);
  expect(bill.onChanged).toHaveBeenCalledTimes(2);
});

it('takes the points once when the reward is asked for again before the cloud has answered', async () => {
  const bill = await openBill();
  await Promise.all([bill.reward(), bill.reward()]);
  expect([bill.totalCents(), bill.points()]).toEqual([1400, 140]);
  await bill.reward();
  expect([bill.totalCents(), bill.points()]).toEqual([800, 40]);
});

describe.each(['reward', 'coupon'] as const)('a %s', (kind) => {
  const operation = kind === 'reward' ? 'PosRedeemReward' : 'PosApplyCoupon';
  const totalCents = kind === 'reward' ? 1400 : 1500;

  it('is given once though the answer is lost', async () => {
    const bill = await openBill();
    bill.faults.next({ kind: 'lost' }, operation);
    await (kind === 'reward' ? bill.reward() : bill.coupon('BENVENUTO'));
    expect(bill.totalCents()).toBe(totalCents);
  });

  it('shows on the bill though nobody ever answers', async () => {
    const bill = await openBill();
    for (let answer = 0; answer < 2; answer++) bill.faults.next({ kind: 'lost' }, operation);
    await expect(kind === 'reward' ? bill.reward() : bill.coupon('BENVENUTO')).rejects.toThrow('no answer');
    expect(bill.totalCents()).toBe(totalCents);
  });
});

it('takes the points once when the reward is asked for again after nobody answered', async () => {
  const bill = await openBill();
  for (let answer = 0; answer < 2; answer++) bill.faults.next({ kind: 'lost' }, 'PosRedeemReward');
  await expect(bill.reward()).rejects.toThrow('no answer');
  await bill.reward();
  expect([bill.totalCents(), bill.points()]).toEqual([1400, 140]);
  await bill.reward();
  expect([bill.totalCents(), bill.points()]).toEqual([800, 40]);
});

it('leaves the bill alone when the cloud refuses, and says why', async () => {
  const bill = await openBill();
  expect(await bill.coupon('ESTATE25').catch(loyaltyErrorText)).toBe('Questo coupon è scaduto.');
  expect([bill.totalCents(), bill.onChanged.mock.calls]).toEqual([2000, []]);
});
