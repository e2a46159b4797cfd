import { OrderStatus, type SalesChannel } from '../../../api/schema-enums';
import type { LocalDb } from '../../../store/local-db';
import { OPEN_ORDER_STATUS, upsertOrder } from '../../../store/orders/work-order';
import { upsertItem } from '../../../store/orders/work-order-item';
import { collectedCentsOf } from '../../../store/payments/collected-money';
import { hasUnsettledCharge } from '../../../store/payments/unsettled-charge';
import type { CommandRecord } from '../../outbox/commands/command-record';
import {
  cancelOrderCommand,
  closeOrderCommand,
  createOrderCommand,
  discardOrderCommand,
  type OnOrder,
} from '../../outbox/commands/order-commands';
import { noteGivenBack } from '../../outbox/queue/command-moves';
import { tableLaneToWaitFor } from '../../outbox/queue/lanes-to-wait-for';
import { asOneGesture, changeOrder, newEntityId, rewriteOrder, type ForwardedGesture } from '../gesture';
import { refuseHugeTotal } from '../lines/total-guard';
import { RefusedGestureError } from '../refused-gesture';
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
  asOneGesture(db, forwarded, (occurredAt, queue) => {
    const on: OnOrder = { orderId, locationId, occurredAt };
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
    queue({ ...command, waitsForLane });
  });
  return orderId;
}

/** The cloud would bring such an order back, and the next guests would find the table taken. */
function refuseToLoseMoney(db: LocalDb, orderId: string): void {
  if (collectedCentsOf(db, orderId) > 0) {
    throw new RefusedGestureError('order_already_paid', `Order ${orderId} has money on it`);
  }
  if (hasUnsettledCharge(db, orderId)) {
    throw new RefusedGestureError('card_under_way', `A card may have paid for order ${orderId}`);
  }
}

const endOrder =
  (status: OrderStatus, command: (on: OnOrder) => CommandRecord) =>
  (db: LocalDb, orderId: string, forwarded?: ForwardedGesture): void =>
    changeOrder(db, orderId, forwarded, (order, on, queue) => {
      if (!forwarded && status !== OrderStatus.Closed) refuseToLoseMoney(db, orderId);
      rewriteOrder(db, order, on, { status });
      queue(command(on));
    });

export const doCancelOrder = endOrder(OrderStatus.Canceled, cancelOrderCommand);

/** Gives up an order on which nothing was collected. */
export const doDiscardOrder = endOrder(OrderStatus.Discarded, discardOrderCommand);

/** For an order that is paid in full. */
export const doCloseOrder = endOrder(OrderStatus.Closed, closeOrderCommand);

/** The same for one whose guests had paid too much, and have so much back. */
export const doCloseOverpaidOrder = (db: LocalDb, orderId: string, givenBackCents: number): void =>
  db.transaction(() => {
    doCloseOrder(db, orderId);
    noteGivenBack(db, orderId, givenBackCents);
  });
