import type { PermissionKey } from '../../../../src/domain/permission-keys';
import type { CloudContext } from '../../context';
import { demand } from '../../identity/access';
import type { CloudState } from '../../state';
import { grossByRate, isLive, isMoney, sumOf } from '../bill';
import { refuseOrder } from '../order';
import type { OrderLineRecord, OrderRecord } from '../records';
import { isTopLevel, linesOf } from './order-lines';

type NewLine = Partial<OrderLineRecord> & Pick<OrderLineRecord, 'id' | 'name' | 'type'>;

/** After all others, unless it names its place. */
export function addLine({ state }: CloudContext, { id: orderId }: OrderRecord, line: NewLine): OrderLineRecord {
  if (state.orderLines.get(line.id)) throw refuseOrder('order_item_id_taken');
  const last = linesOf(state, orderId).findLast(isTopLevel);
  return state.orderLines.put({
    orderId,
    parentOrderItemId: null,
    status: 'new',
    productId: null,
    note: null,
    unitPriceCents: 0,
    quantity: 1,
    vatBasisPoints: 0,
    sortOrder: last ? last.sortOrder + 1 : 0,
    coursePrintedAt: null,
    discountId: null,
    ...line,
  });
}

export function requireLive(line: OrderLineRecord): void {
  if (!isLive(line)) throw refuseOrder('item_already_deleted');
}

export function requireQuantity(quantity: number | null | undefined): number {
  if (!quantity || quantity < 1) throw refuseOrder('invalid_quantity');
  return quantity;
}

/** How many pieces of a line guests have paid for one by one. */
export const paidPiecesOf = (state: CloudState, { id, orderId }: OrderLineRecord): number =>
  sumOf(
    state.payments
      .where('orderId', orderId)
      .filter(isMoney)
      .flatMap(({ lines }) => lines.filter(({ sourceOrderItemId }) => sourceOrderItemId === id))
      .map(({ quantity }) => quantity),
  );

export function requireUnpaid(state: CloudState, line: OrderLineRecord): void {
  if (paidPiecesOf(state, line) > 0) throw refuseOrder('item_already_paid');
}

/** Refuses a change that leaves more discount than sales at some VAT rate. */
export function coveringDiscounts(state: CloudState, orderId: string, change: () => void): void {
  const before = grossByRate(linesOf(state, orderId));
  change();
  for (const [rate, cents] of grossByRate(linesOf(state, orderId))) {
    if (cents < 0 && (before.get(rate) ?? 0) >= 0) throw refuseOrder('item_change_orphans_discount');
  }
}

/** A right that only some lines ask for. Whoever forwards the gesture needs it as much as whoever made it. */
export function demandFor(context: CloudContext, { locationId }: OrderRecord, permission: PermissionKey): void {
  demand(context, locationId, permission);
  if (context.forwardedBy) demand({ ...context, user: context.forwardedBy }, locationId, permission);
}
