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
      // One product may be an option twice, and an option that is no product of its own is known by its name alone.
      const same = options.filter((known) => known.productId === productId);
      const option = same.find((known) => known.name === name) ?? (productId === null ? undefined : same[0]);
      const choice = option && { optionId: option.id, productId, name, unitPriceCents, vatRateBasisPoints };
      const units = modifierUnitsPerDish({ childQuantity: quantity, parentQuantity: dish.quantity });
      return Array.from({ length: units }, () => choice ?? null);
    });
}
