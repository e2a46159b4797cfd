import { OrderStatus, type SalesChannel } from '../../../api/schema-enums';
import type { LocalDb } from '../../../store/local-db';
import { OPEN_ORDER_STATUS, upsertOrder } from '../../../store/orders/work-order';
import { upsertItem } from '../../../store/orders/work-order-item';
import type { CommandRecord } from '../../outbox/commands/command-record';
import {
  cancelOrderCommand,
  closeOrderCommand,
  createOrderCommand,
  discardOrderCommand,
  type OnOrder,
} from '../../outbox/commands/order-commands';
import { tableLaneToWaitFor } from '../../outbox/queue/lanes-to-wait-for';
import { changeOrder, enqueueGesture, gestureTime, newEntityId, rewriteOrder, type ForwardedGesture } from '../gesture';
import { refuseHugeTotal } from '../lines/total-guard';
import { newCoverLine, type CoverProduct } from './cover-line';

export interface NewOrderRequest {
  locationId: string;
  /** Null at the counter, for takeaway and for delivery. */
  tableId: string | null;
  channel: SalesChannel;
  people: number;
  /** The till that opens the order. */
  terminalId?: string;
  note?: string;
  cover?: CoverProduct;
}

export function doCreateOrder(db: LocalDb, request: NewOrderRequest, forwarded?: ForwardedGesture): string {
  const { locationId, tableId, channel, people, terminalId, note, cover } = request;
  const orderId = newEntityId(forwarded);
  const occurredAt = gestureTime(forwarded);
  const on: OnOrder = { orderId, locationId, occurredAt };
  db.transaction(() => {
    upsertOrder(db, {
      id: orderId,
      locationId,
      tableId,
      channel,
      people,
      status: OPEN_ORDER_STATUS,
      displayNumber: null,
      note: note ?? null,
      paidCents: null,
      serverUpdatedAt: null,
      localUpdatedAt: occurredAt,
      createdAt: occurredAt,
    });
    if (cover && people > 0) upsertItem(db, { ...newCoverLine(db, on, cover, people), productId: null });
    refuseHugeTotal(db, orderId);
    // Whoever sat here before has to have paid and left in the cloud too, or it still finds the table taken.
    const waitsForLane = tableId === null ? null : tableLaneToWaitFor(db, tableId, orderId);
    const command = createOrderCommand({ ...on, channel, people, tableId, terminalId, note });
    enqueueGesture(db, { ...command, waitsForLane }, forwarded);
  });
  return orderId;
}

const endOrder =
  (status: OrderStatus, command: (on: OnOrder) => CommandRecord) =>
  (db: LocalDb, orderId: string, forwarded?: ForwardedGesture): void =>
    changeOrder(db, orderId, forwarded, (order, on) => {
      rewriteOrder(db, order, on, { status });
      enqueueGesture(db, command(on), forwarded);
    });

export const doCancelOrder = endOrder(OrderStatus.Canceled, cancelOrderCommand);

/** Gives up an order on which nothing was collected. */
export const doDiscardOrder = endOrder(OrderStatus.Discarded, discardOrderCommand);

/** For an order that is paid in full. */
export const doCloseOrder = endOrder(OrderStatus.Closed, closeOrderCommand);
