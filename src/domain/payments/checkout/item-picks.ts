import { standsAlone } from '../../order-lines/line-groups';
import { linesOf, unitsInPiece, type SoldDish } from '../../order-lines/sold-dish';

/** Units of one order line that the guest pays now. */
export interface ItemPick {
  orderItemId: string;
  quantity: number;
}

/** A dish of which nobody has paid for some pieces yet. */
export interface PayableDish {
  dish: SoldDish;
  available: number;
}

/** What guests can pay for piece by piece, each with all its options. What costs nothing isn't paid for. */
export const payableDishes = (
  dishes: readonly SoldDish[],
  paidQuantities: ReadonlyMap<string, number>,
): PayableDish[] =>
  dishes
    .filter((dish) => !standsAlone(dish.type) && dish.unitPriceCents > 0 && isSameInEachPiece(dish))
    .map((dish) => ({ dish, available: dish.quantity - (paidQuantities.get(dish.id) ?? 0) }))
    .filter(({ available }) => available > 0);

const isSameInEachPiece = (dish: SoldDish): boolean =>
  dish.options.every((option) => Number.isInteger(unitsInPiece(dish, option)));

/** The order lines that the chosen pieces come to. One at € 0 would want a VAT rate on the receipt, and may have none. */
export const linesOfPieces = (picks: readonly ItemPick[], payable: readonly PayableDish[]): ItemPick[] =>
  picks.flatMap(({ orderItemId, quantity }) => {
    const dish = payable.find((one) => one.dish.id === orderItemId)?.dish;
    const priced = dish ? linesOf(dish).filter((line) => line.unitPriceCents !== 0) : [];
    return priced.map((line) => ({ orderItemId: line.id, quantity: quantity * unitsInPiece(dish!, line) }));
  });

export function stepPickedQuantity(
  picks: readonly ItemPick[],
  orderItemId: string,
  step: number,
  available: number,
): ItemPick[] {
  const picked = picks.find((pick) => pick.orderItemId === orderItemId);
  const quantity = Math.min(Math.max((picked?.quantity ?? 0) + step, 0), available);
  if (quantity <= 0) return picks.filter((pick) => pick !== picked);
  const next = { orderItemId, quantity };
  return picked ? picks.map((pick) => (pick === picked ? next : pick)) : [...picks, next];
}
