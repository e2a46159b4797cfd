import { authorize } from '../../accounts/authorize/authorize';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { doCancelOrder } from '../../sync/gestures/order/order-life';
import { RefusedGestureError } from '../../sync/gestures/refused-gesture';
import { withSigner } from '../../sync/outbox/queue/enqueue';
import { ruleText } from '../../sync/refusals/rule-text';
import { askedAgain } from '../../ui/asked-again';
import { billOf } from './cancel-question';

/** Cancels an open order in the name of who may. Answers what went wrong, or null: nobody has to approve it. */
export async function cancelOrder(
  db: LocalDb,
  engine: Pick<SyncEngine, 'kick'>,
  askedId: string,
  authorizeCancel: typeof authorize = authorize,
): Promise<string | null> {
  try {
    const asked = billOf(db, askedId);
    const signer = await authorizeCancel({ gesture: 'cancel' });
    if (signer === null) return null;
    // Who was fetched to authorise it has approved neither what was ordered meanwhile nor that somebody has paid.
    if (askedAgain(asked, billOf(db, askedId)))
      throw new Error(`Order ${askedId} has changed while its end was authorised`);
    // The cloud may have given the order its own id by now.
    const orderId = resolveOrderId(db, askedId) ?? askedId;
    withSigner(signer, () => doCancelOrder(db, orderId));
    log.info('ordini: annullamento richiesto', orderId);
    engine.kick();
    return null;
  } catch (error) {
    log.error('ordini: annullamento non riuscito', messageOf(error));
    return orderFailureText(db, askedId, error);
  }
}

/** What the operator reads when an open order couldn't be changed. A disk that fails can't tell whether it still is. */
export function orderFailureText(db: LocalDb, orderId: string, error: unknown): string {
  if (error instanceof RefusedGestureError && error.rule !== 'order_not_open') return ruleText(error.rule);
  const mayBeOpen =
    error instanceof DiskError || readOrder(db, resolveOrderId(db, orderId) ?? orderId)?.status === OPEN_ORDER_STATUS;
  return mayBeOpen ? 'Non è stato possibile: riprova.' : 'Questo ordine non è più aperto.';
}
