import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import { isLive } from '../bill';
import { refuseOrder, requireNothingCollected } from '../order';
import type { OrderLineRecord, OrderRecord } from '../records';
import { setPeople } from './covers';
import { coveringDiscounts, demandFor, requireLive, requireQuantity, requireUnpaid } from './line';
import { linesOf, modifiersOf } from './order-lines';
import { isPricedByOption } from './sold-product';

interface UpdateOrderItem {
  quantity?: number | null;
  unitPriceCents?: number | null;
  note?: string | null;
}

export function updateItem(
  context: CloudContext,
  order: OrderRecord,
  line: OrderLineRecord,
  { quantity, unitPriceCents, note }: UpdateOrderItem,
): Partial<OrderRecord> | void {
  requireLive(line);
  const asked = [quantity, unitPriceCents, note].filter((change) => change !== undefined);
  if (asked.length !== 1) throw refusal('BAD_REQUEST', undefined, { message: 'A line takes one change at a time' });
  if (quantity !== undefined) return changeQuantity(context, order, line, requireQuantity(quantity));
  if (unitPriceCents !== undefined) return changePrice(context, order, line, unitPriceCents);
  if (line.status !== 'new') throw refuseOrder('item_already_fired');
  context.state.orderLines.put({ ...line, note: note ?? null });
}

const PRICED: readonly string[] = ['standard', 'free', 'cover'];

function requirePriced({ type }: OrderLineRecord): void {
  if (!PRICED.includes(type)) throw refuseOrder('item_price_not_editable');
}

function changeQuantity(
  context: CloudContext,
  order: OrderRecord,
  line: OrderLineRecord,
  quantity: number,
): Partial<OrderRecord> | void {
  const { state } = context;
  if (line.type === 'cover') return setPeople(context, order, { people: quantity });
  requirePriced(line);
  requireUnpaid(state, line);
  coveringDiscounts(state, order.id, () => {
    for (const modifier of modifiersOf(linesOf(state, order.id), line).filter(isLive)) {
      const aDish = Math.max(1, Math.round(modifier.quantity / line.quantity));
      state.orderLines.put({ ...modifier, quantity: aDish * quantity });
    }
    state.orderLines.put({ ...line, quantity });
  });
}

function changePrice(
  context: CloudContext,
  order: OrderRecord,
  line: OrderLineRecord,
  unitPriceCents: number | null,
): void {
  const { state } = context;
  demandFor(context, order, 'order.priceChange');
  if (unitPriceCents === null || unitPriceCents < 0) throw refuseOrder('item_price_invalid');
  requirePriced(line);
  const product = line.parentOrderItemId ? undefined : state.products.get(line.productId);
  if (product && isPricedByOption(context, order, product, modifiersOf(linesOf(state, order.id), line).filter(isLive)))
    throw refuseOrder('item_priced_by_option');
  requireNothingCollected(context, order);
  coveringDiscounts(state, order.id, () => state.orderLines.put({ ...line, unitPriceCents }));
}
