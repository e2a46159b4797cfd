import { computeLineTotals } from '../../domain/order-lines/order-totals';
import { toTotalsItem } from '../../store/orders/order-totals';
import type { WorkOrderItem } from '../../store/orders/work-order-item';
import { buildOrderLines } from '../../sync/gestures/lines/register-lines';
import { formatEuro } from '../../ui/kit/text/euro';
import type { SummaryLine } from './lines-card';

/** What was ordered, with all the discounts as one line at the end. */
export function orderSummaryLines(items: readonly WorkOrderItem[]): SummaryLine[] {
  const totals = computeLineTotals(items.map(toTotalsItem));
  return buildOrderLines(items).flatMap((line): SummaryLine[] => {
    if (line.kind === 'discount') {
      return [{ key: 'discount', qty: '', name: 'Sconto', amount: formatEuro(line.signedAmountCents), muted: true }];
    }
    if (line.type === 'course') return [];
    const details = line.modifiers.map(({ name }) => name);
    return [
      {
        key: line.id,
        qty: String(line.quantity),
        name: line.name,
        details: line.note ? [...details, line.note] : details,
        amount: formatEuro(Number(totals.get(line.id) ?? 0)),
      },
    ];
  });
}
