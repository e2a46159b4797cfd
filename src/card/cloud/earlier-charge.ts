import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { noteCharge, type CardChargeRequest, type CardRefusal } from '../card-payment-outcome';
import { cardTxById, unknownTxs, type CardTx } from '../ledger/card-tx';
import { settleFromServer, type CardCloudDeps } from './card-cloud-service';
import { deadlineOf } from './recovery';

/**
 * Why a guest isn't charged again for an order: a charge that nobody waits for any longer has gone through, or is still at
 * the terminal. Where a payment names its charge, each is for another one.
 */
export async function earlierCharge(
  db: LocalDb,
  { posId, orderId, paymentId }: CardTx,
  request: CardChargeRequest & { locationId: string },
  service: CardCloudDeps,
): Promise<CardRefusal | null> {
  if (orderId === null || paymentId !== null) return null;
  const earlier = await noteCharge(request, () =>
    unknownTxs(db).filter((tx) => tx.posId === posId && tx.orderId === orderId && tx.paymentId === null),
  );
  for (const tx of earlier) {
    const view = await service.status(tx.id, request.locationId).catch((error: unknown) => {
      log.warn('carta cloud: transazione di prima, stato non letto', { txId: tx.id }, error);
      return null;
    });
    if (!view || view.status === 'unknown') continue;
    const isOver = await noteCharge(request, () => settleFromServer(db, tx.id, view) !== null);
    if (!isOver && service.now() < deadlineOf(tx)) return 'terminal_busy';
    if (await noteCharge(request, () => cardTxById(db, tx.id)?.state === 'approved')) return 'paid_before';
  }
  return null;
}
