/** Units of one order line that the guest pays now. */
export interface ItemPick {
  orderItemId: string;
  quantity: number;
}

/** Lines a guest can pay one by one: no deleted ones, no course markers, no discounts. */
export const selectableDishes = <
  Line extends { status: string; type: string; unitPriceCents?: number | bigint | null },
>(
  lines: readonly Line[],
): Line[] =>
  lines.filter((line) => line.status !== 'deleted' && line.type !== 'course' && (line.unitPriceCents ?? 0) >= 0);

/** The lines with units not paid yet, and how many. */
export const payableDishes = <Line extends { id: string; quantity: number }>(
  lines: readonly Line[],
  paidQuantities: ReadonlyMap<string, number>,
): { dish: Line; available: number }[] =>
  lines
    .map((dish) => ({ dish, available: dish.quantity - (paidQuantities.get(dish.id) ?? 0) }))
    .filter(({ available }) => available > 0);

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
