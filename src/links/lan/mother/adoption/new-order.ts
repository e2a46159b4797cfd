import { coverProductOf } from '../../../../orders/covers/cover-product';
import { readCover } from '../../../../store/catalogue/readers/menus';
import type { LocalDb } from '../../../../store/local-db';
import { readOpenOrders, readOrder } from '../../../../store/orders/work-order';
import type { ForwardedGesture } from '../../../../sync/gestures/gesture';
import type { CoverProduct } from '../../../../sync/gestures/order/cover-line';
import { doCreateOrder } from '../../../../sync/gestures/order/order-life';
import type { ForwardOutcome } from '../../../../sync/send/handheld/forwarded-command';
import { channelIn, ifGiven, peopleIn, textIn, textOrNullIn } from './forwarded-fields';

/** Two waiters at one table open one order. */
export function openForwardedOrder(db: LocalDb, on: ForwardedGesture): ForwardOutcome {
  const { variables } = on;
  const id = textIn(variables, 'id');
  if (readOrder(db, id)) return { result: 'duplicate', orderId: id };
  const locationId = textIn(variables, 'locationId');
  const tableId = textOrNullIn(variables, 'tableId');
  const atTable = tableId !== null && readOpenOrders(db, locationId).find((order) => order.tableId === tableId);
  if (atTable) return { result: 'merged', orderId: atTable.id };
  const people = peopleIn(variables, 'people');
  const request = {
    locationId,
    tableId,
    people,
    channel: channelIn(variables, 'channel'),
    terminalId: ifGiven(textIn, variables, 'terminalId'),
    note: ifGiven(textIn, variables, 'note'),
    cover: coverOf(db, locationId),
  };
  doCreateOrder(db, request, on);
  return { result: 'accepted' };
}

export function coverOf(db: LocalDb, locationId: string): CoverProduct | undefined {
  const cover = readCover(db, locationId);
  return cover ? coverProductOf(cover) : undefined;
}
