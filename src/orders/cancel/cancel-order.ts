import { authorize } from '../../accounts/authorize/authorize';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { doCancelOrder } from '../../sync/gestures/order/order-life';
import { withSigner } from '../../sync/outbox/queue/enqueue';

/** Cancels an open order in the name of who may. False when nobody authorised it. */
export async function cancelOrder(
  db: LocalDb,
  engine: Pick<SyncEngine, 'kick'>,
  askedId: string,
  authorizeCancel: typeof authorize = authorize,
): Promise<boolean> {
  const signer = await authorizeCancel({ gesture: 'cancel' });
  if (signer === null) return false;
  // While somebody was fetched to authorise it, the cloud may have given the order its own id.
  const orderId = resolveOrderId(db, askedId) ?? askedId;
  withSigner(signer, () => doCancelOrder(db, orderId));
  log.info('ordini: annullamento richiesto', orderId);
  engine.kick();
  return true;
}

/** What the operator reads when an order couldn't be canceled. */
export function cancelFailureText(db: LocalDb, orderId: string, error: unknown): string {
  log.error('ordini: annullamento non riuscito', messageOf(error));
  return orderFailureText(db, orderId);
}

/** What the operator reads when an open order couldn't be changed. */
export function orderFailureText(db: LocalDb, orderId: string): string {
  const status = readOrder(db, resolveOrderId(db, orderId) ?? orderId)?.status;
  return status === OPEN_ORDER_STATUS ? 'Non è stato possibile: riprova.' : 'Questo ordine non è più aperto.';
}
