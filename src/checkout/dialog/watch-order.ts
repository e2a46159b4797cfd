import type { GraphqlExecutor } from '../../api/graphql-executor';
import { log } from '../../platform/log';
import { resolveOrderId } from '../../store/orders/work-order';
import { pullOrder } from '../../sync/pull/pull-orders';
import { pullOrderPayments } from '../../sync/pull/pull-payments';
import type { CheckoutPlace } from './checkout-view';

const ASK_AGAIN_MS = 3000;

/**
 * Keeps asking the cloud what others order and pay on an order, until the answered function is called. The till's own
 * round comes by every two minutes: time enough for the same guests to pay at two tills.
 */
export function watchOrder(
  executor: GraphqlExecutor,
  { db, locationId }: Pick<CheckoutPlace, 'db' | 'locationId'>,
  askedId: string,
  onAnswer: () => void,
): () => void {
  let isWatching = true;
  let again: ReturnType<typeof setTimeout> | undefined;
  async function ask(): Promise<void> {
    try {
      const orderId = resolveOrderId(db, askedId) ?? askedId;
      await pullOrder(executor, db, locationId, orderId);
      await pullOrderPayments(executor, db, locationId, orderId);
      if (isWatching) onAnswer();
    } catch (error) {
      log.info('cassa: conto non riletto dal server, vale quello di questa cassa', error);
    }
    if (isWatching) again = setTimeout(() => void ask(), ASK_AGAIN_MS);
  }
  void ask();
  return () => {
    isWatching = false;
    clearTimeout(again);
  };
}
