import type { DisplayLine, DisplayOrder } from '../../domain/guest-display/display-events';
import { computeLineTotals } from '../../domain/order-lines/order-totals';
import { toTotalsItem } from '../../store/orders/order-totals';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import { buildOrderLines, type OrderLine } from '../../sync/gestures/lines/register-lines';

/** What the guests read of their order; null when there is nothing to read. */
export function toDisplayOrder(items: readonly WorkOrderItem[]): DisplayOrder | null {
  const totals = computeLineTotals(items.map(toTotalsItem));
  const lines = buildOrderLines(items).flatMap((line) => toDisplayLine(line, totals) ?? []);
  return lines.length === 0 ? null : { lines };
}

function toDisplayLine(line: OrderLine, totals: ReadonlyMap<string, bigint>): DisplayLine | null {
  if (line.kind === 'discount') {
    return { key: 'discount', quantity: null, name: 'Sconto', details: [], amountCents: line.signedAmountCents };
  }
  const { id, type, quantity, name, modifiers } = line;
  if (type === 'course') return null;
  return {
    key: id,
    quantity,
    name,
    details: modifiers.map((modifier) => modifier.name),
    amountCents: Number(totals.get(id)),
  };
}

/** Before there is an amount to charge, the guests see all that is left to pay. */
export const dueToShow = (chargedCents: number, remainingCents: number): number =>
  chargedCents > 0 ? chargedCents : remainingCents;
