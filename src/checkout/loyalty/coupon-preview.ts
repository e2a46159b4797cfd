import type { ServerCoupon } from '../../api/operations/payments/loyalty';
import { formatCents } from '../../domain/money/cents';
import { discountFromPercent } from '../../domain/order-lines/order-discount';
import { houseDay } from '../../domain/time/house-zone';
import { houseNow } from '../../store/server-clock';
import { lastValidDay } from '../../printers/copies/voucher-code';

/** A coupon as it is kept, however it was typed. */
export const couponCode = (typed: string): string => typed.trim().toUpperCase();

export interface CouponPreview {
  kind: string;
  discountCents: number;
  facts: string;
}

type Coupon = Pick<ServerCoupon, 'discountKind' | 'amountCents' | 'percentBps' | 'expiresAt' | 'maxUses' | 'usedCount'>;

/** What a coupon would do to a bill, before it is used. */
export function couponPreview(coupon: Coupon, totalCents: number): CouponPreview {
  const { expiresAt, maxUses, usedCount } = coupon;
  const facts = [
    expiresAt && `Valido fino al ${lastValidDay(expiresAt, isOtherYear(expiresAt))}`,
    `usato ${usedCount} volte${maxUses === null ? '' : ` su ${maxUses}`}`,
  ];
  return { ...worthOf(coupon, totalCents), facts: facts.filter(Boolean).join(' · ') };
}

const isOtherYear = (expiresAt: string): boolean =>
  houseDay(Date.parse(expiresAt) - 1).slice(0, 4) !== houseDay(houseNow()).slice(0, 4);

function worthOf({ discountKind, ...coupon }: Coupon, totalCents: number): Omit<CouponPreview, 'facts'> {
  if (discountKind === 'amount') {
    const amountCents = coupon.amountCents ?? 0;
    return { kind: `${formatCents(amountCents)} sul conto`, discountCents: Math.min(amountCents, totalCents) };
  }
  const percentBps = coupon.percentBps ?? 0;
  const percent = String(percentBps / 100).replace('.', ',');
  return { kind: `${percent}% sul conto`, discountCents: Number(discountFromPercent(BigInt(totalCents), percentBps)) };
}
