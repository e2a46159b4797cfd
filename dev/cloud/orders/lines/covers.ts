import { businessOf } from '../../at-location';
import { coverOf } from '../../catalogue/menu';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import { isLive } from '../bill';
import { refuseOrder } from '../order';
import type { OrderRecord } from '../records';
import { addLine, coveringDiscounts, paidPiecesOf } from './line';
import { linesOf } from './order-lines';
import { toBasisPoints } from './sold-product';

/** How many sit at the table, and with them the line that charges their covers where the house charges any. */
export function setPeople(
  context: CloudContext,
  order: OrderRecord,
  { people }: { people: number },
): Partial<OrderRecord> {
  const { state, clock } = context;
  if (people < 0) throw refusal('BAD_REQUEST', undefined, { message: `${people} people` });
  const charged = linesOf(state, order.id).find((line) => line.type === 'cover' && isLive(line));
  if (charged) {
    if (people < paidPiecesOf(state, charged)) throw refuseOrder('item_already_paid');
    coveringDiscounts(state, order.id, () => state.orderLines.put({ ...charged, quantity: people }));
    return { people };
  }
  const cover = coverOf(state, businessOf(context, order), order.channel);
  if (cover && people > 0) {
    const { priceCents: unitPriceCents, vatRate } = cover.price;
    const sold = { productId: cover.id, name: cover.name, unitPriceCents, vatBasisPoints: toBasisPoints(vatRate) };
    addLine(context, order, { id: clock.newId(), type: 'cover', quantity: people, sortOrder: 0, ...sold });
  }
  return { people };
}
