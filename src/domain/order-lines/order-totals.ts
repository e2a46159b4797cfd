import { grossOf, isCookable, isLive, isTopLevel, type OrderItemView } from './order-item';

export type TotalsItem = Pick<
  OrderItemView,
  'id' | 'parentOrderItemId' | 'type' | 'status' | 'unitPriceCents' | 'quantity'
>;

/** The line with its live modifiers. */
export const computeLineTotal = (line: TotalsItem, lines: readonly TotalsItem[]) =>
  lines.reduce(
    (total, other) => (other.parentOrderItemId === line.id && isLive(other) ? total + grossOf(other) : total),
    grossOf(line),
  );

/** The same for every line at once, by line id. */
export function computeLineTotals(lines: readonly TotalsItem[]): Map<string, bigint> {
  const modifierTotals = new Map<string, bigint>();
  for (const line of lines) {
    const dishId = line.parentOrderItemId;
    if (dishId !== null && isLive(line)) modifierTotals.set(dishId, (modifierTotals.get(dishId) ?? 0n) + grossOf(line));
  }
  return new Map(lines.map((line) => [line.id, grossOf(line) + (modifierTotals.get(line.id) ?? 0n)]));
}

/** The subtotal holds the dishes; the total also covers, discounts, delivery and gift cards. */
export function computeOrderTotals(lines: readonly TotalsItem[]): { subtotalCents: bigint; totalCents: bigint } {
  const lineTotals = computeLineTotals(lines);
  let subtotalCents = 0n;
  let totalCents = 0n;
  for (const line of lines) {
    if (!isTopLevel(line) || !isLive(line)) continue;
    const lineTotal = lineTotals.get(line.id)!;
    totalCents += lineTotal;
    if (isCookable(line.type)) subtotalCents += lineTotal;
  }
  return { subtotalCents, totalCents };
}
