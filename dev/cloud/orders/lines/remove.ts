import type { CloudContext } from '../../context';
import { refuseOrder } from '../order';
import type { OrderLineRecord, OrderRecord } from '../records';
import { coveringDiscounts, demandFor, requireLive, requireUnpaid } from './line';
import { linesOf, modifiersOf } from './order-lines';

export function removeItem(context: CloudContext, order: OrderRecord, line: OrderLineRecord): void {
  const { state } = context;
  const lines = linesOf(state, order.id);
  // The till removes each share of a discount by itself, and finds the others gone with the first.
  if (!line.discountId) requireRemovable(context, order, line);
  const gone = line.discountId
    ? lines.filter(({ discountId }) => discountId === line.discountId)
    : [line, ...modifiersOf(lines, line)];
  coveringDiscounts(state, order.id, () => {
    for (const each of gone) state.orderLines.put({ ...each, status: 'deleted' });
  });
}

function requireRemovable(context: CloudContext, order: OrderRecord, line: OrderLineRecord): void {
  requireLive(line);
  if (line.type === 'delivery_fee') throw refuseOrder('delivery_fee_not_removable');
  if (line.status !== 'new') demandFor(context, order, 'order.removeFired');
  requireUnpaid(context.state, line);
}
