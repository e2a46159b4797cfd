import { beforeEach, expect, it } from 'vitest';
import { PosApplyCouponDocument, PosRedeemRewardDocument } from '../../../src/api/operations/payments/loyalty';
import { SetOrderCustomerDocument } from '../../../src/api/operations/orders/orders';
import { PosPayWithGiftCardDocument, PosSellGiftCardDocument } from '../../../src/api/operations/payments/vouchers';
import { openHouse, type House } from './service-fixtures';

const orderId = 'order';

let house: House;
beforeEach(() => {
  house = openHouse();
  house.open(orderId);
  house.add(orderId, 'trofie', 'trofie-al-pesto');
});

it('takes a reward off the bill for the points it costs', () => {
  const redeem = (rewardId: string) => house.refusalOf(PosRedeemRewardDocument, { orderId, rewardId });
  expect(redeem('premio-dolce')).toMatchObject({ rule: 'loyalty_customer_required' });
  house.done(SetOrderCustomerDocument, { orderId, customerId: 'cliente-3' });
  expect(redeem('premio-dolce')).toMatchObject({ rule: 'loyalty_insufficient_points' });
  expect(redeem('premio-caffe')).toBeUndefined();
  expect(redeem('premio-caffe')).toMatchObject({ rule: 'loyalty_insufficient_points' });
  expect(house.order(orderId).totalCents).toBe(1070);
});

it('takes a coupon off the bill once', () => {
  const apply = (code: string) => house.refusalOf(PosApplyCouponDocument, { orderId, code });
  expect(apply('NESSUNO')).toMatchObject({ rule: 'coupon_not_found' });
  expect(apply('ESTATE25')).toMatchObject({ rule: 'coupon_expired' });
  expect(apply('BENVENUTO')).toBeUndefined();
  expect(apply('BENVENUTO')).toMatchObject({ rule: 'coupon_already_applied' });
  expect(house.order(orderId).totalCents).toBe(700);
});

it('sells a gift card and lets it pay for what it holds', () => {
  const sold = house.done(PosSellGiftCardDocument, { amountCents: 1000, method: 'cash' });
  expect(sold.code).toMatch(/^[A-Z0-9]{12}$/);
  expect(house.order(sold.orderId)).toMatchObject({ status: 'closed', totalCents: 1000, paidCents: 1000 });
  const pay = (amountCents: number) =>
    house.refusalOf(PosPayWithGiftCardDocument, { orderId, code: sold.code, amountCents });
  expect(pay(1001)).toMatchObject({ rule: 'gift_card_amount_invalid' });
  expect(pay(1000)).toBeUndefined();
  expect(pay(200)).toMatchObject({ rule: 'gift_card_empty' });
  expect(house.order(orderId)).toMatchObject({ totalCents: 1200, paidCents: 1000 });
});
