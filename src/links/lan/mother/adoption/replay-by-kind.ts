import type { KindWith } from '../../../../domain/commands/command-kinds';
import { readCourseMarkers } from '../../../../store/catalogue/readers/menus';
import type { LocalDb } from '../../../../store/local-db';
import type { WorkOrder } from '../../../../store/orders/work-order';
import { readItem } from '../../../../store/orders/work-order-item';
import { currentLineId } from '../../../../sync/cloud-ids/line-renames';
import { doAddCourse } from '../../../../sync/gestures/courses/add-course';
import { doSendCourse } from '../../../../sync/gestures/courses/send-course';
import { doApplyDiscount } from '../../../../sync/gestures/discounts/apply-discount';
import type { ForwardedGesture } from '../../../../sync/gestures/gesture';
import type { SheetPrintResult } from '../../../../sync/gestures/kitchen/till-sheets';
import { doAddOrderItem } from '../../../../sync/gestures/lines/add-item';
import { doUpdateItemQuantity } from '../../../../sync/gestures/lines/item-quantity';
import { doSetItemNote, doSetOrderNote } from '../../../../sync/gestures/lines/notes';
import { doRemoveOrderItem } from '../../../../sync/gestures/lines/remove-item';
import { doReorderOrderItems } from '../../../../sync/gestures/lines/reorder-items';
import { doSetOrderItemModifiers } from '../../../../sync/gestures/modifiers/set-item-modifiers';
import { doCancelOrder } from '../../../../sync/gestures/order/order-life';
import { doMoveOrderToTable, doSetOrderPeople } from '../../../../sync/gestures/order/table-and-covers';
import { doAddFreeItem } from '../../../../sync/gestures/prices/add-free-item';
import { doUpdateItemPrice } from '../../../../sync/gestures/prices/update-price';
import { forwardedDish, modifiersChosen, productKnown } from './forwarded-dish';
import {
  ifGiven,
  integerIn,
  InvalidForwardedCommand,
  onlyOneOf,
  peopleIn,
  priceIn,
  quantityIn,
  textIn,
  textOrNullIn,
  textsIn,
  vatRateIn,
} from './forwarded-fields';
import { sendToKitchen } from './forwarded-send';
import { coverOf } from './new-order';

/** Does a waiter's gesture again. Nothing printed answers nothing. */
type Replay = (db: LocalDb, order: WorkOrder, on: ForwardedGesture, line: unknown) => SheetPrintResult | void;

export type ForwardableKind = KindWith<'forwardable'>;

const ITEM_CHANGES = {
  quantity: (db, id, on) => doUpdateItemQuantity(db, id, quantityIn(on.variables, 'quantity'), on),
  unitPriceCents: (db, id, on) => doUpdateItemPrice(db, id, priceIn(on.variables, 'unitPriceCents'), on),
  note: (db, id, on) => doSetItemNote(db, id, textOrNullIn(on.variables, 'note'), on),
} satisfies Record<string, (db: LocalDb, itemId: string, on: ForwardedGesture) => void>;

export const REPLAYS: Record<Exclude<ForwardableKind, 'createOrder'>, Replay> = {
  addOrderItem: (db, order, on, line) => void doAddOrderItem(db, forwardedDish(db, order, on.variables, line), on),

  removeOrderItem: (db, { id: orderId }, on) =>
    doRemoveOrderItem(db, { orderId, itemId: textIn(on.variables, 'id') }, on),

  updateOrderItem(db, _order, on) {
    const id = textIn(on.variables, 'id');
    const fields = Object.keys(ITEM_CHANGES) as (keyof typeof ITEM_CHANGES)[];
    ITEM_CHANGES[onlyOneOf(on.variables, fields, 'updateOrderItem wants exactly one field')](db, id, on);
  },

  setOrderNote: (db, order, on) => doSetOrderNote(db, order.id, textOrNullIn(on.variables, 'note'), on),

  addFreeOrderItem(db, { id: orderId }, on) {
    const item = {
      orderId,
      name: textIn(on.variables, 'name'),
      unitPriceCents: priceIn(on.variables, 'unitPriceCents'),
      vatRateBasisPoints: vatRateIn(on.variables, 'vatRate'),
      quantity: quantityIn(on.variables, 'quantity'),
      note: ifGiven(textOrNullIn, on.variables, 'note'),
    };
    doAddFreeItem(db, item, on);
  },

  applyOrderDiscount(db, { id: orderId }, on) {
    const given = onlyOneOf(on.variables, ['percentBasisPoints', 'amountCents'], 'discount wants one amount');
    const value = integerIn(on.variables, given);
    const amount = given === 'amountCents' ? { amountCents: value } : { percentBasisPoints: value };
    const outcome = doApplyDiscount(db, { orderId, ...amount }, on);
    if (!outcome.ok) throw new InvalidForwardedCommand(outcome.rule);
  },

  addOrderCourse(db, order, on) {
    const productId = textOrNullIn(on.variables, 'productId');
    const marker = readCourseMarkers(db, order.locationId).find(({ id }) => id === productId);
    doAddCourse(db, order.id, productId === null ? null : { productId, name: marker?.name ?? 'Segue' }, on);
  },

  sendOrderCourse: (db, order, on) => doSendCourse(db, order.id, textIn(on.variables, 'courseItemId'), on),

  submitOrder: (db, order, on) => sendToKitchen(db, order.id, on),

  cancelOrder: (db, order, on) => doCancelOrder(db, order.id, on),

  setOrderItemModifiers(db, order, on, line) {
    const itemId = textIn(on.variables, 'id');
    const productId = readItem(db, currentLineId(itemId))?.productId;
    if (!productId) throw new InvalidForwardedCommand(`row ${itemId} has no product here`);
    const { printCorrection } = on.variables;
    if (typeof printCorrection !== 'boolean') throw new InvalidForwardedCommand('printCorrection');
    const optionIds = textsIn(on.variables, 'modifierOptionIds');
    const modifiers = modifiersChosen(productKnown(db, order, productId, line), optionIds);
    const note = ifGiven(textOrNullIn, on.variables, 'note');
    return doSetOrderItemModifiers(db, { itemId, modifiers, printCorrection, note }, on);
  },

  reorderOrderItems: (db, order, on) => void doReorderOrderItems(db, order.id, textsIn(on.variables, 'itemIds'), on),

  moveOrderToTable: (db, { id: orderId }, on) =>
    doMoveOrderToTable(db, { orderId, tableId: textIn(on.variables, 'tableId') }, on),

  setOrderPeople(db, { id: orderId, locationId }, on) {
    const people = peopleIn(on.variables, 'people');
    doSetOrderPeople(db, { orderId, people, cover: coverOf(db, locationId) }, on);
  },
};
