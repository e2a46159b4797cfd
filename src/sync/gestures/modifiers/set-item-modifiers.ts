import { priceAfterChoice, type DishPrice } from '../../../domain/order-lines/dish-price';
import { isLive } from '../../../domain/order-lines/order-item';
import { productAtChannelPrice } from '../../../store/catalogue/readers/product-at-channel-price';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrder } from '../../../store/orders/work-order';
import { readItems, removeItem, upsertItem, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { setOrderItemModifiersCommand } from '../../outbox/commands/order-commands';
import { rewriteOrder, type ForwardedGesture } from '../gesture';
import { buildTillItemIdsPayload, tillSheetDedupKey } from '../kitchen/order-ticket';
import { NO_SHEETS, printTillSheets, type SheetPrintResult } from '../kitchen/till-sheets';
import { newModifierLines } from '../lines/add-item';
import { chosenModifiers } from '../lines/chosen-modifiers';
import { refuseOrphanedDiscount } from '../lines/discount-guard';
import type { ModifierChoice } from '../lines/line-gesture';
import { changeItem } from '../lines/live-item';
import { refuseChangeOfPaid } from '../lines/paid-guard';
import { refuseHugeTotal } from '../lines/total-guard';

export interface ModifiersChange {
  itemId: string;
  /** All that the dish has from now on. */
  modifiers: readonly ModifierChoice[];
  /** Asks for a sheet that corrects what the kitchen has. A dish that it doesn't have yet needs none. */
  printCorrection: boolean;
  /** Absent, the dish keeps its note. */
  note?: string | null;
}

export function doSetOrderItemModifiers(
  db: LocalDb,
  change: ModifiersChange,
  forwarded?: ForwardedGesture,
): SheetPrintResult {
  const { modifiers, printCorrection, note } = change;
  return changeItem(db, change.itemId, forwarded, ({ item, order }, on, queue) => {
    const { itemId } = on;
    if (item.parentId !== null) {
      throw new Error(`Row ${itemId} is itself a modifier: it has no modifiers of its own`);
    }
    if (!forwarded) refuseChangeOfPaid(db, item);
    const lines = readItems(db, order.id);
    const dish = {
      ...item,
      ...priceWith(db, order, item, lines, modifiers),
      note: note === undefined ? item.note : note,
    };
    // A dish that is priced by its options has neither price nor rate; one that is on the house keeps its rate.
    const hasOwnPrice = dish.unitPriceCents > 0 || dish.vatRateBasisPoints > 0;
    const added = newModifierLines(db, order.locationId, dish, modifiers, hasOwnPrice);
    const kept = lines.filter((line) => line.parentId !== itemId);
    const allItems = [...kept.map((line) => (line.id === itemId ? dish : line)), ...added];
    refuseOrphanedDiscount('Modifier change', lines, allItems);

    for (const line of lines) if (line.parentId === itemId && isLive(line)) removeItem(db, line.id);
    for (const modifier of added) upsertItem(db, modifier);
    if (note !== undefined || dish.unitPriceCents !== item.unitPriceCents) upsertItem(db, dish);
    rewriteOrder(db, order, on);
    refuseHugeTotal(db, order.id);

    const printedAt = on.occurredAt;
    const dedupKey = tillSheetDedupKey(order.id, 'correction', printedAt);
    const sheet = { order, allItems, itemIds: [itemId], printedAt, kind: 'correction', dedupKey } as const;
    const corrections =
      printCorrection && dish.status !== 'new'
        ? printTillSheets(db, order, forwarded, (context) => [buildTillItemIdsPayload({ ...sheet, context })])
        : NO_SHEETS;
    const command = setOrderItemModifiersCommand({
      ...on,
      modifierOptionIds: modifiers.map((choice) => choice.optionId),
      printCorrection,
      note,
      printedByTerminal: corrections.sheets > 0 || undefined,
    });
    queue(command);
    return corrections;
  });
}

/** One of the options may have taken the place of the dish's own price, or takes it now. */
function priceWith(
  db: LocalDb,
  order: WorkOrder,
  item: WorkOrderItem,
  lines: readonly WorkOrderItem[],
  modifiers: readonly ModifierChoice[],
): DishPrice {
  const product = productAtChannelPrice(db, order, item.productId);
  const { unitPriceCents, vatRateBasisPoints } = item;
  const now = { unitPriceCents, vatRateBasisPoints };
  if (!product) return now;
  const before = chosenModifiers(item, lines, product).filter((choice) => choice !== null);
  return priceAfterChoice(now, product, before, modifiers);
}
