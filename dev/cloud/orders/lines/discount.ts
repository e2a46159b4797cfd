import type { CloudContext } from '../../context';
import { grossByRate, sharesOf, sumOf } from '../bill';
import { refuseOrder, requireNothingCollected } from '../order';
import type { OrderRecord } from '../records';
import { addLine } from './line';
import { linesOf } from './order-lines';

interface ApplyOrderDiscount {
  id: string;
  name?: string;
  percentBasisPoints?: number | null;
  amountCents?: number | null;
}

/** Spreads a discount over what was sold at each VAT rate. A gift card is money and is never discounted. */
export function applyDiscount(
  context: CloudContext,
  order: OrderRecord,
  { id, name = 'Sconto', percentBasisPoints, amountCents }: ApplyOrderDiscount,
): void {
  const { state, clock } = context;
  if ((percentBasisPoints == null) === (amountCents == null)) throw refuseOrder('discount_input_ambiguous');
  if (percentBasisPoints != null && (percentBasisPoints <= 0 || percentBasisPoints > 10_000)) {
    throw refuseOrder('discount_invalid_percent');
  }
  if (amountCents != null && amountCents <= 0) throw refuseOrder('discount_invalid_amount');
  requireNothingCollected(context, order, 'discount_on_paid_item');

  const sold = linesOf(state, order.id).filter(({ type }) => type !== 'gift_card');
  const rates = [...grossByRate(sold)].filter(([, cents]) => cents > 0).toSorted(([a], [b]) => a - b);
  const whole = sumOf(rates.map(([, cents]) => cents));
  const cents = amountCents ?? Math.floor((whole * percentBasisPoints! + 5000) / 10_000);
  if (cents === 0 || cents > whole) throw refuseOrder('discount_exceeds_total');

  const shares = sharesOf(
    cents,
    rates.map(([, gross]) => gross),
  )
    .map((share, index) => ({ unitPriceCents: -share, vatBasisPoints: rates[index]![0] }))
    .filter(({ unitPriceCents }) => unitPriceCents < 0);
  for (const [index, share] of shares.entries()) {
    const lineId = index === 0 ? id : clock.newId();
    addLine(context, order, { id: lineId, type: 'discount', name, discountId: id, ...share });
  }
}
