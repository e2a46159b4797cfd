import { collectCourseItemIds } from '../../../src/domain/order-lines/courses';
import { priceChangeRefusalFromCatalog } from '../../../src/register/keypad/priced-by-option';
import { readCourseMarkers } from '../../../src/store/catalogue/readers/menus';
import { readOpenOrders } from '../../../src/store/orders/work-order';
import type { WorkOrderItem } from '../../../src/store/orders/work-order-item';
import { collectedCentsOf } from '../../../src/store/payments/collected-money';
import { paidItemQuantitiesOf } from '../../../src/store/payments/payment-history';
import { doAddCourse } from '../../../src/sync/gestures/courses/add-course';
import { courseRemovalBlock, doRemoveCourse } from '../../../src/sync/gestures/courses/remove-course';
import { doSendCourse } from '../../../src/sync/gestures/courses/send-course';
import { doApplyDiscount } from '../../../src/sync/gestures/discounts/apply-discount';
import { doSubmitOrder } from '../../../src/sync/gestures/kitchen/submit-order';
import { doAddOrderItem } from '../../../src/sync/gestures/lines/add-item';
import { doUpdateItemQuantity } from '../../../src/sync/gestures/lines/item-quantity';
import { courseLinesOf } from '../../../src/sync/gestures/lines/line-places';
import { doSetItemNote, doSetOrderNote } from '../../../src/sync/gestures/lines/notes';
import { isDraggable } from '../../../src/sync/gestures/lines/register-lines';
import { doRemoveOrderItem } from '../../../src/sync/gestures/lines/remove-item';
import { doReorderOrderItems } from '../../../src/sync/gestures/lines/reorder-items';
import { doSetOrderItemModifiers } from '../../../src/sync/gestures/modifiers/set-item-modifiers';
import { doCancelOrder, doCreateOrder, doDiscardOrder } from '../../../src/sync/gestures/order/order-life';
import { doMoveOrderToTable, doSetOrderPeople } from '../../../src/sync/gestures/order/table-and-covers';
import { doAddOrderItemAtPrice } from '../../../src/sync/gestures/prices/add-at-price';
import { doAddFreeItem } from '../../../src/sync/gestures/prices/add-free-item';
import { doSplitOrderItem } from '../../../src/sync/gestures/prices/split-item';
import { doUpdateItemPrice } from '../../../src/sync/gestures/prices/update-price';
import { approved, linesOf, type AtTheTill, type WithOrder } from './at-the-till';
import { closeIfSettled, takeMoney } from './checkout';
import { coverAt, dishOf, HOUSE, productWith, someDish, someModifiers } from './menu';
import { bringElsewhere } from './phone';

/** Something that one does with an order. False when there was nothing to do. */
type Deed = (at: WithOrder) => unknown;

/** A table where nobody sits, as far as this till knows. */
function freeTable({ db, dice, tables }: AtTheTill): string | undefined {
  const taken = new Set(readOpenOrders(db, HOUSE).map(({ tableId }) => tableId));
  return dice.oneOf(tables.filter((table) => !taken.has(table)));
}

export function seatGuests(at: AtTheTill): string {
  const { db, dice } = at;
  const tableId = (dice.falls(0.85) && freeTable(at)) || null;
  const people = tableId === null ? 0 : dice.between(1, 6);
  return doCreateOrder(db, { locationId: HOUSE, tableId, channel: 'dine_in', people, cover: coverAt(db) });
}

const isPaidFor = ({ db, order }: WithOrder) => collectedCentsOf(db, order.id) > 0;

/** Lines of this kind for which nobody has paid yet. */
function unpaidLines(at: WithOrder, isMeant: (line: WorkOrderItem) => boolean): WorkOrderItem[] {
  const paid = paidItemQuantitiesOf(at.db, at.order.id);
  const lines = linesOf(at);
  const isUnpaid = ({ id }: WorkOrderItem) =>
    lines.every((line) => (line.id !== id && line.parentId !== id) || !paid.get(line.id));
  return lines.filter((line) => isMeant(line) && isUnpaid(line));
}

const isDish = ({ parentId, type }: WorkOrderItem) => parentId === null && (type === 'standard' || type === 'free');

/** Does something with one of the lines, if there is any. */
const withLine =
  (isMeant: (line: WorkOrderItem) => boolean, deed: (at: WithOrder, line: WorkOrderItem) => unknown): Deed =>
  (at) => {
    const lines = unpaidLines(at, isMeant);
    return lines.length > 0 && deed(at, at.dice.oneOf(lines));
  };

const unlessPaidFor =
  (deed: Deed): Deed =>
  (at) =>
    !isPaidFor(at) && deed(at);

const someCourse = (at: WithOrder) => linesOf(at).filter(({ type }) => type === 'course');

const DEEDS = {
  orderDish: (at) => {
    const { db, dice, order } = at;
    const courses = someCourse(at);
    const courseItemId = courses.length > 0 && dice.falls(0.5) ? dice.oneOf(courses).id : undefined;
    doAddOrderItem(db, { ...someDish(at), orderId: order.id, quantity: dice.between(1, 3), courseItemId });
  },
  orderAtPrice: unlessPaidFor((at) => {
    const { db, dice, order, manager } = at;
    const dish = { ...someDish(at), orderId: order.id, quantity: 1 };
    if (dish.parentHasOwnPrice === false) return false;
    return doAddOrderItemAtPrice(db, dish, dice.between(1, 30) * 50, manager);
  }),
  orderOffMenu: ({ db, dice, order }) => {
    const facts = { name: 'Torta portata dagli ospiti', vatRateBasisPoints: dice.oneOf([1000, 2200]) };
    const quantity = dice.between(1, 4);
    doAddFreeItem(db, { ...facts, orderId: order.id, unitPriceCents: dice.between(0, 900), quantity });
  },
  changeQuantity: withLine(isDish, ({ db, dice }, { id }) => doUpdateItemQuantity(db, id, dice.between(1, 5))),
  changePrice: unlessPaidFor(
    withLine(
      ({ type }) => type === 'standard' || type === 'free' || type === 'cover',
      (at, { id }) =>
        priceChangeRefusalFromCatalog(at.db, [id]) === null &&
        approved(at, () => doUpdateItemPrice(at.db, id, at.dice.between(0, 40) * 50)),
    ),
  ),
  splitLine: withLine(
    (line) => isDish(line) && line.productId !== null && line.status === 'new' && line.quantity > 1,
    (at, line) => {
      if (isPaidFor(at) || linesOf(at).some(({ type }) => type === 'discount')) return false;
      const { id: itemId, name, unitPriceCents: priceCents, note } = line;
      const product = productWith(at, line.productId!);
      if (!product) return false;
      const dish = dishOf(product, at.dice);
      const gesture = dish.till ? { ...dish, name, unitPriceCents: priceCents } : dish;
      return doSplitOrderItem(at.db, { itemId, gesture, priceCents, priceSigner: at.manager, note });
    },
  ),
  takeBack: withLine(isDish, (at, { id: itemId }) =>
    approved(at, () => doRemoveOrderItem(at.db, { orderId: at.order.id, itemId })),
  ),
  changeModifiers: withLine(
    (line) => isDish(line) && line.productId !== null,
    (at, { id: itemId, productId }) => {
      const product = productWith(at, productId!);
      if (!product) return false;
      const modifiers = someModifiers(product, at.dice);
      const printCorrection = at.dice.falls(0.5);
      const note = at.dice.oneOf([undefined, null, 'ben cotta']);
      return doSetOrderItemModifiers(at.db, { itemId, modifiers, printCorrection, note });
    },
  ),
  writeOnLine: withLine(
    (line) => line.status === 'new' && line.type !== 'discount',
    ({ db, dice }, { id }) => doSetItemNote(db, id, dice.oneOf(['senza sale', 'per il bimbo', null])),
  ),
  writeOnOrder: ({ db, dice, order }) => doSetOrderNote(db, order.id, dice.oneOf(['compleanno', 'di fretta', null])),
  dragLines: (at) => {
    const ids = linesOf(at).flatMap((line) => (line.parentId === null && isDraggable(line) ? [line.id] : []));
    return ids.length > 1 && doReorderOrderItems(at.db, at.order.id, at.dice.shuffled(ids));
  },
  discount: unlessPaidFor((at) => {
    const { db, dice, order } = at;
    const amount = dice.falls(0.5)
      ? { percentBasisPoints: dice.between(1, 100) * 100 }
      : { amountCents: dice.between(1, 2000) };
    return approved(at, () => doApplyDiscount(db, { orderId: order.id, ...amount })).ok;
  }),
  takeDiscountBack: (at) => {
    const shares = linesOf(at).filter(({ type }) => type === 'discount');
    for (const { id: itemId } of shares) {
      approved(at, () => doRemoveOrderItem(at.db, { orderId: at.order.id, itemId }));
    }
    return shares.length > 0;
  },
  startCourse: ({ db, dice, order }) => {
    const [marker] = dice.shuffled(readCourseMarkers(db, HOUSE));
    return doAddCourse(db, order.id, marker && dice.falls(0.8) ? { productId: marker.id, name: marker.name } : null);
  },
  callCourse: (at) => {
    const lines = courseLinesOf(linesOf(at));
    const filled = someCourse(at).filter(({ id }) => collectCourseItemIds(lines, id).length > 0);
    return filled.length > 0 && doSendCourse(at.db, at.order.id, at.dice.oneOf(filled).id);
  },
  dropCourse: (at) => {
    const { db, order } = at;
    const removable = someCourse(at).filter(
      ({ id: courseItemId }) => courseRemovalBlock(db, { orderId: order.id, courseItemId }) === null,
    );
    if (removable.length === 0) return false;
    const courseItemId = at.dice.oneOf(removable).id;
    return approved(at, () => doRemoveCourse(db, { orderId: order.id, courseItemId }));
  },
  sendToKitchen: ({ db, dice, order }) =>
    doSubmitOrder(
      db,
      order.id,
      dice.oneOf([undefined, { mode: 'print' }, { mode: 'noprint' }, { mode: 'reprint', singleSheet: true }] as const),
    ),
  countGuests: (at) => {
    const { db, dice, order } = at;
    if (order.tableId === null) return false;
    const paid = paidItemQuantitiesOf(db, order.id);
    const covers = linesOf(at).filter(({ type }) => type === 'cover');
    // Nobody counts to none who hasn't counted anybody before.
    const least = covers.length === 0 ? 1 : Math.max(...covers.map(({ id }) => paid.get(id) ?? 0));
    return doSetOrderPeople(db, { orderId: order.id, people: dice.between(least, 8), cover: coverAt(db) });
  },
  changeTable: (at) => {
    const tableId = at.order.channel === 'dine_in' ? freeTable(at) : undefined;
    return tableId !== undefined && doMoveOrderToTable(at.db, { orderId: at.order.id, tableId });
  },
  bringElsewhere: unlessPaidFor(bringElsewhere),
  takeMoney,
  seeOff: (at) => linesOf(at).length > 0 && closeIfSettled(at),
  cancel: unlessPaidFor((at) => approved(at, () => doCancelOrder(at.db, at.order.id))),
  discard: unlessPaidFor((at) => approved(at, () => doDiscardOrder(at.db, at.order.id))),
} satisfies Record<string, Deed>;

export type DeedName = keyof typeof DEEDS;

/** How often each is done. */
const HABITS: Record<DeedName, number> = {
  orderDish: 30,
  orderAtPrice: 3,
  orderOffMenu: 3,
  changeQuantity: 8,
  changePrice: 4,
  splitLine: 4,
  takeBack: 6,
  changeModifiers: 6,
  writeOnLine: 4,
  writeOnOrder: 2,
  dragLines: 4,
  discount: 4,
  takeDiscountBack: 3,
  startCourse: 4,
  callCourse: 4,
  dropCourse: 1,
  sendToKitchen: 10,
  countGuests: 4,
  changeTable: 3,
  bringElsewhere: 3,
  takeMoney: 12,
  seeOff: 3,
  cancel: 1,
  discard: 1,
};

const drawn = Object.entries(HABITS).flatMap(([name, often]) => Array<DeedName>(often).fill(name as DeedName));

/** Does one of the usual things with the order, and tells which. `isDone` leaves out what nobody does there. */
export function doSomething(at: WithOrder, isDone: (deed: DeedName) => boolean = () => true): DeedName {
  for (;;) {
    const name = at.dice.oneOf(drawn);
    if (isDone(name) && DEEDS[name](at) !== false) return name;
  }
}
