import { priceOfDish } from '../../domain/order-lines/dish-price';
import { productPick, type ProductPick } from '../../menu/product-pick';
import { isGroupCountValid, modifierChangeGoesBelowZero } from '../../domain/order-lines/modifiers';
import type { CatalogProduct } from '../../store/catalogue/records';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import { chosenModifiers, entryOf } from '../../sync/gestures/lines/chosen-modifiers';
import type { LineGesture, ModifierChoice } from '../../sync/gestures/lines/line-gesture';

/** How a line of an old order is rung up today; null when the catalogue no longer sells it as it was. */
export function productLineGesture(
  orderId: string,
  line: WorkOrderItem,
  lines: readonly WorkOrderItem[],
  product: CatalogProduct,
): LineGesture | null {
  const pick = productPick(product);
  const modifiers = modifiersToday(line, lines, product);
  if (pick.kind === 'off' || modifiers === null) return null;
  const facts = factsToday(pick, line, product);
  const price = priceOfDish(product, modifiers, facts);
  // The cloud takes no dish that somebody priced at nothing.
  if (facts.till?.price && facts.unitPriceCents === 0) return null;
  const prices = modifiers.map(({ unitPriceCents }) => unitPriceCents);
  if (modifierChangeGoesBelowZero({ dishUnitPriceCents: price.unitPriceCents, before: [], after: prices })) return null;
  return {
    ...facts,
    ...price,
    orderId,
    productId: product.id,
    quantity: line.quantity,
    modifiers: modifiers.length > 0 ? modifiers : undefined,
  };
}

function modifiersToday(
  line: WorkOrderItem,
  lines: readonly WorkOrderItem[],
  product: CatalogProduct,
): ModifierChoice[] | null {
  const groups = product.modifierGroups;
  const options = new Map(groups.flatMap((group) => group.options.map((option) => [option.id, option])));
  const chosen = chosenModifiers(line, lines, product).map((choice) => choice && options.get(choice.optionId)!);
  if (!chosen.every((option) => option !== null)) return null;
  const fits = groups.every((group) =>
    isGroupCountValid(chosen.filter((option) => group.options.includes(option)).length, group),
  );
  return fits ? chosen.map(entryOf) : null;
}

/** What the operator typed at the time stays; the rest is the catalogue's. */
function factsToday(
  pick: Exclude<ProductPick, { kind: 'off' }>,
  line: WorkOrderItem,
  product: CatalogProduct,
): Pick<LineGesture, 'name' | 'till' | 'unitPriceCents' | 'vatRateBasisPoints'> {
  if (pick.kind !== 'askPrice') {
    const { unitPriceCents, vatRateBasisPoints } = pick;
    return pick.kind === 'askName'
      ? { name: line.name, unitPriceCents, vatRateBasisPoints, till: { price: false, vatRate: false, name: true } }
      : { name: product.name, unitPriceCents, vatRateBasisPoints };
  }
  const { unitPriceCents, vatRateBasisPoints } = line;
  return {
    name: pick.asksName ? line.name : product.name,
    unitPriceCents,
    vatRateBasisPoints,
    till: { price: true, vatRate: vatRateBasisPoints !== pick.vatRateBasisPoints, name: pick.asksName },
  };
}
