import { ratesOrphanedByChange } from '../../../domain/order-lines/order-discount';
import { isLive } from '../../../domain/order-lines/order-item';
import { toDiscountBaseLine } from '../../../store/orders/order-totals';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import { RefusedGestureError } from '../refused-gesture';

/** The VAT rates at which a change leaves more discount than sales, as "10%, 22%"; null when there are none. */
export function orphanedDiscountRates(
  before: readonly WorkOrderItem[],
  after: readonly WorkOrderItem[],
): string | null {
  const rates = ratesOrphanedByChange(baseOf(before), baseOf(after));
  return rates.length > 0 ? rates.map((rate) => `${rate}%`).join(', ') : null;
}

export function refuseOrphanedDiscount(
  change: string,
  before: readonly WorkOrderItem[],
  after: readonly WorkOrderItem[],
): void {
  const rates = orphanedDiscountRates(before, after);
  if (rates === null) return;
  const message = `${change} would orphan the discount at VAT rate ${rates}`;
  throw new RefusedGestureError('item_change_orphans_discount', message);
}

const baseOf = (lines: readonly WorkOrderItem[]) => lines.filter(isLive).map(toDiscountBaseLine);
