import { priceOfDish } from '../../domain/order-lines/dish-price';
import type { CatalogProduct } from '../../store/catalogue/records';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import { chosenModifiers } from '../../sync/gestures/lines/chosen-modifiers';
import type { ItemSplit } from '../../sync/gestures/prices/split-item';
import { productPick } from '../../menu/product-pick';
import { lineCanStep, type LineFacts } from './line-can-step';

/** How one piece of a line becomes a line of its own. */
export type SplitPlan = Pick<ItemSplit, 'gesture' | 'priceCents' | 'note'>;

/** Null when the catalogue no longer sells the dish as it stands in the order. */
export function splitPlan(
  line: WorkOrderItem,
  lines: readonly WorkOrderItem[],
  product: CatalogProduct | undefined,
): SplitPlan | null {
  const pick = product && productPick(product);
  if (!pick || pick.kind === 'off') return null;
  const modifiers = chosenModifiers(line, lines, product);
  if (!modifiers.every((choice) => choice !== null)) return null;

  const asksPrice = pick.kind === 'askPrice';
  // The cloud takes no dish that somebody priced at nothing.
  if (asksPrice && line.unitPriceCents === 0) return null;
  const keepsName = asksPrice ? pick.asksName : pick.kind === 'askName';
  const ownVatRate = line.vatRateBasisPoints !== pick.vatRateBasisPoints;
  const { vatRateBasisPoints } = line;
  const listPrice = { unitPriceCents: asksPrice ? line.unitPriceCents : pick.unitPriceCents, vatRateBasisPoints };
  const price = priceOfDish(product, modifiers, listPrice);
  return {
    gesture: {
      productId: product.id,
      name: keepsName ? line.name : product.name,
      modifiers,
      ...price,
      // The cloud takes a VAT rate from the till only along with a price.
      till:
        asksPrice || keepsName ? { price: asksPrice, vatRate: asksPrice && ownVatRate, name: keepsName } : undefined,
    },
    priceCents: line.unitPriceCents === price.unitPriceCents ? null : line.unitPriceCents,
    note: line.note || null,
  };
}

export interface SplitFacts extends LineFacts {
  canChangePrice: boolean;
  /** Whether anything was paid on the order: its prices stay as they are from then on. */
  orderPaid: boolean;
}

export const lineCanSplit = (
  line: WorkOrderItem,
  plan: SplitPlan | null,
  { canChangePrice, orderPaid, ...facts }: SplitFacts,
): boolean =>
  lineCanStep(line, facts) &&
  line.quantity >= 2 &&
  plan !== null &&
  (plan.priceCents === null || (canChangePrice && !orderPaid));
