import { leavesOut } from '../../../domain/catalogue/left-out';
import { orderItemVatRateToBasisPoints } from '../../../domain/money/vat-basis-points';
import { modifierUnitsPerDish } from '../../../domain/order-lines/modifiers';
import { isLive } from '../../../domain/order-lines/order-item';
import type { CatalogModifierOption, CatalogProduct } from '../../../store/catalogue/records';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import type { ModifierChoice } from './line-gesture';

/** One unit of an option, as the catalogue sells it now. */
export const entryOf = ({
  id,
  productId,
  name,
  priceCents,
  vatRatePercent,
}: CatalogModifierOption): ModifierChoice => ({
  optionId: id,
  productId,
  name,
  unitPriceCents: priceCents,
  vatRateBasisPoints: orderItemVatRateToBasisPoints(vatRatePercent),
});

/** The options on one piece of the dish, as often as each was chosen; null stands for one that the product has lost. */
export function chosenModifiers(
  dish: WorkOrderItem,
  lines: readonly WorkOrderItem[],
  { modifierGroups }: CatalogProduct,
): (ModifierChoice | null)[] {
  const options = modifierGroups.flatMap((group) => group.options);
  return lines
    .filter((line) => line.parentId === dish.id && isLive(line))
    .flatMap(({ productId, name, unitPriceCents, vatRateBasisPoints, quantity }) => {
      const option = optionOf(options, { productId, name });
      const choice = option && { optionId: option.id, productId, name, unitPriceCents, vatRateBasisPoints };
      const units = modifierUnitsPerDish({ childQuantity: quantity, parentQuantity: dish.quantity });
      return Array.from({ length: units }, () => choice ?? null);
    });
}

/**
 * One that was renamed is still known by its product, unless that product is there twice or the guest asked to go without
 * it: more of it and none of it share theirs.
 */
function optionOf(
  options: readonly CatalogModifierOption[],
  { productId, name }: Pick<WorkOrderItem, 'name' | 'productId'>,
): CatalogModifierOption | undefined {
  const same = options.filter((option) => option.productId === productId);
  const [renamed, twin] = same;
  const isSameThing = productId !== null && !twin && renamed?.role === null && !leavesOut(name);
  return same.find((option) => option.name === name) ?? (isSameThing ? renamed : undefined);
}
