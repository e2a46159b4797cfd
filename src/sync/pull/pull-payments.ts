import type { GraphqlExecutor } from '../../api/graphql-executor';
import {
  PosOneOrderPaymentsDocument,
  PosOpenOrderPaymentsDocument,
  type OrderWithPayments,
} from '../../api/operations/payments/payments';
import type { LocalDb } from '../../store/local-db';
import { replaceServerOrderPayments, type ServerOrderPayment } from '../../store/payments/server-payments';
import { tillInstant } from '../../store/till-time';
import { PAGE_SIZE, readEveryPage } from './list-pages';

/** A payment's lines that name a dish of the order; what else it paid for counts by its amount alone. */
export const toServerPayments = ({ payments }: OrderWithPayments): ServerOrderPayment[] =>
  payments.map(({ lines, ...payment }) => ({
    ...payment,
    items: lines.flatMap(({ sourceOrderItemId: orderItemId, quantity }) =>
      orderItemId !== null && quantity > 0 ? [{ orderItemId, quantity }] : [],
    ),
  }));

/** Reads what was paid on the open orders, by whomever, and answers which orders those are. */
export async function pullOpenOrderPayments(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
): Promise<string[]> {
  const orderIds: string[] = [];
  await readEveryPage(async (after) => {
    const askedAt = tillInstant(db);
    const { ordersByLocation: page } = await executor.execute(PosOpenOrderPaymentsDocument, {
      locationId,
      first: PAGE_SIZE,
      after,
    });
    storePayments(db, page.nodes, askedAt);
    orderIds.push(...page.nodes.map(({ id }) => id));
    return page;
  });
  return orderIds;
}

export async function pullOrderPayments(
  executor: GraphqlExecutor,
  db: LocalDb,
  locationId: string,
  orderId: string,
): Promise<void> {
  const askedAt = tillInstant(db);
  const { order } = await executor.execute(PosOneOrderPaymentsDocument, { locationId, id: orderId });
  if (order) storePayments(db, [order], askedAt);
}

/** What was paid while the answer was on its way is missing from it, so it counts as old as its question. */
function storePayments(db: LocalDb, orders: readonly OrderWithPayments[], askedAt: string): void {
  db.transaction(() => {
    for (const order of orders) replaceServerOrderPayments(db, order.id, toServerPayments(order), askedAt);
  });
}
