import { businessOf } from '../at-location';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { totalOf } from './bill';
import { applyDiscount } from './lines/discount';
import { linesOf } from './lines/order-lines';
import type { OrderRecord } from './records';

const refuse = (rule: string) => refusal('LOYALTY_INVALID', rule);

/** An amount off never makes a bill negative: the guest loses what is over. */
const upToTheBill = ({ state }: CloudContext, { id }: OrderRecord, amountCents: number) =>
  Math.min(amountCents, totalOf(linesOf(state, id)));

export function redeemReward(context: CloudContext, order: OrderRecord, { rewardId }: { rewardId: string }): void {
  const { state, clock } = context;
  if (!order.customerId) throw refuse('loyalty_customer_required');
  const reward = state.rewards.get(rewardId);
  if (reward?.businessId !== businessOf(context, order)) throw refuse('loyalty_reward_not_found');
  const points = state.points.get(order.customerId);
  if (!points || points.balance < reward.pointsCost) throw refuse('loyalty_insufficient_points');
  state.points.put({ ...points, balance: points.balance - reward.pointsCost });
  const amountCents = upToTheBill(context, order, reward.amountCents);
  applyDiscount(context, order, { id: clock.newId(), name: reward.name, amountCents });
}

export function applyCoupon(context: CloudContext, order: OrderRecord, { code }: { code: string }): void {
  const { state, clock } = context;
  const business = businessOf(context, order);
  const coupon = state.coupons.where('code', code).find(({ businessId }) => businessId === business);
  if (!coupon) throw refuse('coupon_not_found');
  const { startsAt, expiresAt, maxUses, usedOnOrderIds, amountCents, percentBps } = coupon;
  if (startsAt && Date.parse(startsAt) > clock.now()) throw refuse('coupon_not_started');
  if (expiresAt && Date.parse(expiresAt) <= clock.now()) throw refuse('coupon_expired');
  if (usedOnOrderIds.includes(order.id)) throw refuse('coupon_already_applied');
  if (maxUses !== null && usedOnOrderIds.length >= maxUses) throw refuse('coupon_exhausted');
  state.coupons.put({ ...coupon, usedOnOrderIds: [...usedOnOrderIds, order.id] });
  const worth =
    coupon.discountKind === 'percent'
      ? { percentBasisPoints: percentBps }
      : { amountCents: upToTheBill(context, order, amountCents ?? 0) };
  applyDiscount(context, order, { id: clock.newId(), name: `Coupon ${code}`, ...worth });
}
