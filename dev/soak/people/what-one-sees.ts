import { orderTotals } from '../../../src/store/orders/order-totals';
import { readOrder } from '../../../src/store/orders/work-order';
import { readItems } from '../../../src/store/orders/work-order-item';
import { collectedCentsOf } from '../../../src/store/payments/collected-money';
import type { LocalDb } from '../../../src/store/local-db';
import { arrangeForDrag, buildOrderLines, type ItemLine } from '../../../src/sync/gestures/lines/register-lines';

/** An order as it stands on the till's screen, a line for each thing that one reads there. */
export function whatOneSees(db: LocalDb, orderId: string): string[] {
  const order = readOrder(db, orderId);
  if (order === null) return ['nothing'];
  const { tableId, people, status, note } = order;
  const { leading, sortable, trailing, discount } = arrangeForDrag(buildOrderLines(readItems(db, orderId)));
  return [
    `${status} at ${tableId ?? 'the counter'}, ${people} people, "${note ?? ''}"`,
    ...[...leading, ...sortable, ...trailing].map(readLine),
    `discount ${discount?.signedAmountCents ?? 0}`,
    `${orderTotals(db, orderId).totalCents} cents, ${collectedCentsOf(db, orderId)} paid`,
  ];
}

function readLine({
  type,
  status,
  quantity,
  name,
  unitPriceCents,
  note,
  modifiers,
  coursePrintedAt,
}: ItemLine): string {
  const extras = modifiers.map((modifier) => ` + ${modifier.quantity} ${modifier.name} ${modifier.unitPriceCents}`);
  const called = coursePrintedAt === null ? '' : ', called';
  return `${type} ${status}: ${quantity} ${name} ${unitPriceCents} "${note ?? ''}"${extras.join('')}${called}`;
}
