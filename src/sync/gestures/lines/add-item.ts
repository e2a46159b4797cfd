import type { LocalDb } from '../../../store/local-db';
import { productDepartmentsFor } from '../../../store/catalogue/readers/departments';
import { readItems, upsertItem, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { newId } from '../../../platform/random/new-id';
import { addOrderItemCommand } from '../../outbox/commands/order-commands';
import { changeOrder, newEntityId, type ForwardedGesture } from '../gesture';
import type { LineGesture, ModifierChoice } from './line-gesture';
import { nextSortIndex, placeInCourse } from './line-places';
import { newLine } from './new-line';
import { refuseHugeTotal } from './total-guard';

export function doAddOrderItem(db: LocalDb, line: LineGesture, forwarded?: ForwardedGesture): string {
  const { productId, name, unitPriceCents, vatRateBasisPoints, quantity, courseItemId } = line;
  const { modifiers = [], parentHasOwnPrice = true, till = {} } = line;
  const itemId = newEntityId(forwarded);
  return changeOrder(db, line.orderId, forwarded, ({ id: orderId, locationId }, on, queue) => {
    // All reads come before the first write, which forgets what the screen has just read.
    const lines = readItems(db, orderId);
    const dish = newLine({
      id: itemId,
      orderId,
      type: 'standard',
      productId,
      name,
      unitPriceCents,
      quantity,
      vatRateBasisPoints,
      sortIndex: nextSortIndex(lines),
      ...productDepartmentsFor(db, locationId, productId),
    });
    const modifierLines = newModifierLines(db, locationId, dish, modifiers, parentHasOwnPrice);

    upsertItem(db, dish);
    if (courseItemId !== undefined) placeInCourse(db, [...lines, dish], itemId, courseItemId);
    for (const modifier of modifierLines) upsertItem(db, modifier);
    refuseHugeTotal(db, orderId);

    const command = addOrderItemCommand({
      ...on,
      itemId,
      productId,
      quantity,
      unitPriceCents: till.price ? unitPriceCents : undefined,
      vatRate: till.vatRate ? vatRateBasisPoints : undefined,
      name: till.name ? name : undefined,
      courseItemId,
      modifierOptionIds: modifiers.map((choice) => choice.optionId),
    });
    queue(command);
    return itemId;
  });
}

/** One of each choice for each dish. They go where the dish goes: one that is in the kitchen already has them there. */
export const newModifierLines = (
  db: LocalDb,
  locationId: string,
  dish: WorkOrderItem,
  choices: readonly ModifierChoice[],
  takeDishVatRate: boolean,
): WorkOrderItem[] =>
  choices.map((choice, sortIndex) =>
    newLine({
      id: newId(),
      orderId: dish.orderId,
      parentId: dish.id,
      type: 'standard',
      status: dish.status,
      productId: choice.productId,
      name: choice.name,
      unitPriceCents: choice.unitPriceCents,
      quantity: dish.quantity,
      vatRateBasisPoints: takeDishVatRate ? dish.vatRateBasisPoints : choice.vatRateBasisPoints,
      sortIndex,
      ...productDepartmentsFor(db, locationId, choice.productId),
    }),
  );
