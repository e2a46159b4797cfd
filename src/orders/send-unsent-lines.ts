import { goesToKitchen, newKitchenLineCount } from '../domain/order-lines/order-item';
import { log } from '../platform/log';
import { DiskError } from '../store/db/disk-error';
import type { LocalDb } from '../store/local-db';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../store/orders/work-order-item';
import { hasPermission } from '../store/permissions/active-permissions';
import { withCooksOfNow } from '../sync/gestures/kitchen/cooks-of-now';
import { doSubmitOrder } from '../sync/gestures/kitchen/submit-order';
import { isShownInRegister } from '../sync/gestures/lines/register-lines';

/** Whether anybody in the kitchen has to do with the new lines. */
export const unsentLinesHaveDepartment = (rows: readonly WorkOrderItem[]): boolean =>
  rows.some(
    ({ status, type, primaryDepartmentIds }) =>
      status === 'new' && goesToKitchen(type) && primaryDepartmentIds.length > 0,
  );

/**
 * Sends the kitchen what it hasn't seen, along with a payment or a pre-bill. Whatever comes of it, those go on; a disk that
 * won't have it now is for whoever asked to wait for.
 */
export function sendUnsentLines(db: LocalDb, askedId: string): void {
  try {
    const orderId = resolveOrderId(db, askedId) ?? askedId;
    const order = readOrder(db, orderId);
    if (order?.status !== OPEN_ORDER_STATUS) return;
    const rows = withCooksOfNow(db, order.locationId, readItems(db, orderId).filter(isShownInRegister));
    if (newKitchenLineCount(rows.filter(({ parentId }) => parentId === null)) === 0) return;
    // The cloud would refuse it, and hold back the payment that comes after it.
    if (!hasPermission(db, order.locationId, 'order.write')) return;
    if (!unsentLinesHaveDepartment(rows)) {
      return log.info('comanda delle righe non inviate: nessuna riga con reparto, non mandata', orderId);
    }
    const { notice } = doSubmitOrder(db, orderId, { mode: 'print' });
    if (notice !== null) log.warn('comanda delle righe non inviate: non uscita', notice);
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('comanda delle righe non inviate: non richiesta', error);
  }
}
