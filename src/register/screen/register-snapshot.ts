import { orderToBegin } from '../../calls/incoming/order-for-caller';
import { log } from '../../platform/log';
import { DiskError } from '../../store/db/disk-error';
import type { LocalDb } from '../../store/local-db';
import { orderTotals } from '../../store/orders/order-totals';
import { readOrder, resolveOrderId, type WorkOrder } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { remainingCentsOf } from '../../store/payments/collected-money';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { CallerToServe } from '../../ui/routes/route-params';
import { flaggedCommands, hasFlaggedCommands } from '../../sync/outbox/queue/outbox-queries';

/** The order as the register holds it between two reads. */
export interface RegisterSnapshot {
  /** What the order is called now: the cloud may have renamed the one that was asked for. */
  orderId: string;
  /** Null when this till doesn't hold it. */
  order: WorkOrder | null;
  /** Every line in stored order, the deleted ones too. */
  items: readonly WorkOrderItem[];
  /** Something about the order waits for a person, and nothing about it leaves until then. */
  laneWedged: boolean;
  /** What is left to pay. */
  remainingCents: number;
  wedgedRule: string | null;
  readError: string | null;
  /** Equal for two reads that draw the same. */
  signature: string;
}

const UNREADABLE =
  'Questa cassa non riesce a leggere l’ordine dal proprio archivio. Riavvia l’app: se continua, va segnalato.';

/** Of nothing, while nobody has begun an order. */
export function readSnapshot(db: LocalDb, askedId: string, caller?: CallerToServe): RegisterSnapshot {
  if (askedId === '' && caller) return snapshotToBegin(db, caller);
  try {
    const orderId = resolveOrderId(db, askedId) ?? askedId;
    const order = readOrder(db, orderId);
    const items = order ? readItems(db, orderId) : [];
    const laneWedged = hasFlaggedCommands(db, orderId);
    const wedgedRule = laneWedged ? (flaggedCommands(db).find((one) => one.orderId === orderId)?.rule ?? null) : null;
    const remainingCents = order ? remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents) : 0;
    const signature = signatureOf(order, items, laneWedged, remainingCents);
    return { orderId, order, items, laneWedged, remainingCents, wedgedRule, readError: null, signature };
  } catch (error) {
    if (error instanceof DiskError) throw error;
    log.error('cassa: lettura locale non riuscita', error);
    const nothing = { order: null, items: [], laneWedged: false, remainingCents: 0, wedgedRule: null };
    return { ...nothing, orderId: askedId, readError: UNREADABLE, signature: 'unreadable' };
  }
}

/** Of an order that somebody calls for, and that begins with the first thing there is to keep. */
function snapshotToBegin(db: LocalDb, caller: CallerToServe): RegisterSnapshot {
  const nothing = readSnapshot(db, '');
  const locationId = readSelectedLocationId(db);
  if (locationId === null) return nothing;
  const order = orderToBegin(db, { locationId, ...caller });
  return { ...nothing, order, signature: signatureOf(order, [], false, 0) };
}

/** Whatever moves without changing what the page shows stays out of it, such as the times of the last writes. */
export function signatureOf(
  order: WorkOrder | null,
  items: readonly WorkOrderItem[],
  laneWedged: boolean,
  remainingCents: number,
): string {
  if (order === null) return 'none';
  const head = [
    order.status,
    order.displayNumber,
    order.note,
    order.tableId,
    order.channel,
    order.paidCents,
    laneWedged,
    remainingCents,
    order.customerId,
    order.customerName,
    order.customerPhone,
    order.scheduledAt,
    order.expectedAt,
    order.addressId,
    order.deliveryStreet,
    order.deliveryHouseNumber,
    order.deliveryPostalCode,
    order.deliveryCity,
    order.deliveryProvince,
    order.deliveryNotes,
    order.deliveryZoneId,
  ];
  return `${head.join('|')}#${items.map(lineSignature).join(';')}`;
}

const lineSignature = (line: WorkOrderItem): string =>
  [
    line.id,
    line.status,
    line.quantity,
    line.unitPriceCents,
    line.note,
    line.coursePrintedAt,
    line.sortIndex,
    line.name,
    line.type,
    line.parentId,
    line.productId,
    line.vatRateBasisPoints,
  ].join(':');
