import type { GraphqlExecutor } from '../../api/graphql-executor';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS } from '../../store/orders/work-order';
import { hasUnknownPayments, hasUnlistedPayments } from '../../store/payments/collected-money';
import { pullOrderPayments } from './pull-payments';

export const UNKNOWN_PAYMENTS_RETRY_MS = 5000;

const TOLD_SINCE_ITS_PAYMENTS = `SELECT work_order.id FROM work_order
  LEFT JOIN server_order_payments AS list ON list.order_id = work_order.id
  WHERE status = ? AND location_id = ? AND CASE
    WHEN fetched_at NOT NULL THEN paid_cents_asked_at > fetched_at
    ELSE paid_cents > 0 OR EXISTS (SELECT 1 FROM local_payment WHERE order_id = work_order.id) END`;

/** The open orders on which somebody was paid, or got it back, and this till doesn't know for what. */
const ordersInTheDark = (db: LocalDb, locationId: string): string[] =>
  db
    .all<{ id: string }>(TOLD_SINCE_ITS_PAYMENTS, [OPEN_ORDER_STATUS, locationId])
    .map(({ id }) => id)
    .filter((id) => hasUnknownPayments(db, id) || hasUnlistedPayments(db, id));

export async function pullUnknownPayments(executor: GraphqlExecutor, db: LocalDb, locationId: string): Promise<void> {
  for (const id of ordersInTheDark(db, locationId)) await pullOrderPayments(executor, db, locationId, id);
}

/** Asks for such payments whenever it is told to look, and until it knows them: meanwhile nobody can change those orders. */
export function createPaymentsLookUp(executor: GraphqlExecutor, db: LocalDb, locationId: string) {
  let isAsking = false;
  let isOver = false;
  let nextTry: ReturnType<typeof setTimeout> | undefined;

  async function look(): Promise<void> {
    if (isAsking || isOver) return;
    isAsking = true;
    clearTimeout(nextTry);
    let isInTheDark = true;
    try {
      await pullUnknownPayments(executor, db, locationId);
      isInTheDark = ordersInTheDark(db, locationId).length > 0;
    } catch (error) {
      log.warn('sala: incassi di un’altra cassa non letti', messageOf(error));
    }
    isAsking = false;
    if (isInTheDark && !isOver) nextTry = setTimeout(look, UNKNOWN_PAYMENTS_RETRY_MS);
  }

  return {
    look: () => void look(),
    stop(): void {
      isOver = true;
      clearTimeout(nextTry);
    },
  };
}
