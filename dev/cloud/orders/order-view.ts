import type { DepartmentRole } from '../../../src/api/schema-enums';
import type { CloudState } from '../state';
import { collectedOf, totalOf, vatByRate } from './bill';
import { isTopLevel, linesOf, modifiersOf } from './lines/order-lines';
import type { FulfillmentState, OrderLineRecord, OrderRecord } from './records';

/** An order as the till reads it. Made whole at once: what subscribers are told later must not be newer than its date. */
export function orderView(state: CloudState, order: OrderRecord) {
  const lines = linesOf(state, order.id);
  const payments = state.payments.where('orderId', order.id);
  const totalCents = totalOf(lines);
  const paidCents = collectedOf(payments);
  const lineView = (line: OrderLineRecord) => ({
    ...line,
    vatRate: line.vatBasisPoints / 100,
    lineTotalCents: totalOf([line, ...modifiersOf(lines, line)]),
    primaryDepartmentIds: departmentIdsOf(state, order.locationId, line, 'primary'),
    secondaryDepartmentIds: departmentIdsOf(state, order.locationId, line, 'secondary'),
  });
  return {
    ...order,
    fulfillmentState: order.fulfillmentState ?? kitchenProgress(order, lines),
    totalCents,
    vatBreakdown: vatByRate(lines),
    paidCents,
    remainingCents: Math.max(0, totalCents - paidCents),
    items: lines
      .filter(isTopLevel)
      .map((line) => ({ ...lineView(line), modifiers: modifiersOf(lines, line).map(lineView) })),
    payments,
  };
}

const kitchenProgress = ({ channel }: OrderRecord, lines: readonly OrderLineRecord[]): FulfillmentState | null =>
  channel !== 'dine_in' && lines.some(({ status }) => status === 'fired') ? 'preparing' : null;

/** The location's own kitchens that cook a line. */
export const departmentIdsOf = (
  state: CloudState,
  locationId: string,
  { productId }: Pick<OrderLineRecord, 'productId'>,
  role: DepartmentRole,
): string[] =>
  (state.products.get(productId)?.departments ?? [])
    .filter((of) => of.role === role && state.departments.get(of.departmentId)?.locationId === locationId)
    .map(({ departmentId }) => departmentId);
