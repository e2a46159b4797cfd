import { readItem, readItems, type WorkOrderItem } from '../../../store/orders/work-order-item';
import { settledCentsOf } from '../../../store/payments/collected-money';
import { paidRuleOf } from '../../../store/payments/paid-lines';
import { doUpdateItemQuantity } from '../../../sync/gestures/lines/item-quantity';
import { doRemoveOrderItem } from '../../../sync/gestures/lines/remove-item';
import { doReorderOrderItems } from '../../../sync/gestures/lines/reorder-items';
import { doSplitOrderItem } from '../../../sync/gestures/prices/split-item';
import { lineCanStep, orderHasDiscount } from '../../selection/line-can-step';
import { lineCanSplit, splitPlan, type SplitPlan } from '../../selection/split-plan';
import type { RegisterPage } from '../register-page';
import { channelProduct } from './channel-products';

/** A tap on lines selects them; on a layout with courses, a tap on a course marker has the next dishes join it. */
export function toggleLines(page: RegisterPage, ids: readonly string[]): void {
  const { snapshot, tab } = page.state;
  const [id] = ids;
  const isMarker = ids.length === 1 && snapshot.items.some((line) => line.id === id && line.type === 'course');
  if (page.layout.hasCourses && isMarker) return page.toggleCourse(id!);
  // The keypad comes forward: it is what acts on lines.
  if (page.selection.toggle(ids).length > 0) page.showTab(page.layout.tabToType(tab) ?? tab);
}

export const canStepLine = ({ db, orderId }: RegisterPage, line: WorkOrderItem): boolean =>
  lineCanStep(line, {
    isPaid: paidRuleOf(db, line) !== null,
    discounted: orderHasDiscount(readItems(db, orderId)),
  });

/** One piece more or less of a line; the last one takes the line along. */
export function stepLine(page: RegisterPage, itemId: string, by: 1 | -1): void {
  const { db, orderId } = page;
  const line = readItem(db, itemId);
  // Gone with the tap before, or on its way to the kitchen from another device: the next drawing has no stepper for it.
  if (!line || !canStepLine(page, line)) return page.refresh();
  const quantity = line.quantity + by;
  page.attempt('Non è stato possibile cambiare la quantità', () =>
    quantity > 0 ? doUpdateItemQuantity(db, itemId, quantity) : doRemoveOrderItem(db, { orderId, itemId }),
  );
}

/** Answers false when the lines stay as they were. */
export function reorderLines(page: RegisterPage, ids: readonly string[]): boolean {
  const reordered = page.attempt('Non è stato possibile spostare la riga', () =>
    doReorderOrderItems(page.db, page.orderId, ids),
  );
  return reordered?.result ?? false;
}

const planSplit = (page: RegisterPage, line: WorkOrderItem, lines: readonly WorkOrderItem[]): SplitPlan | null =>
  splitPlan(line, lines, line.productId === null ? undefined : channelProduct(page, line.productId));

/** For a line whose quantity can step. */
export const canSplitLine = (page: RegisterPage, line: WorkOrderItem, lines: readonly WorkOrderItem[]): boolean =>
  lineCanSplit(line, planSplit(page, line, lines), {
    isPaid: false,
    discounted: false,
    canChangePrice: page.can('order.priceChange'),
    orderPaid: settledCentsOf(page.db, line.orderId) > 0,
  });

/** Makes one piece a line of its own and selects it, so that it can be changed alone. */
export async function splitLine(
  page: RegisterPage,
  itemId: string,
  onSplit?: (pieceId: string) => void,
): Promise<void> {
  const { db } = page;
  const planNow = () => {
    const lines = readItems(db, page.orderId);
    const line = lines.find(({ id }) => id === itemId);
    return line && { line, plan: planSplit(page, line, lines) };
  };
  const asked = planNow();
  if (!asked?.plan) return;
  const isProtected = asked.plan.priceCents !== null;
  const approval = await page.approve(isProtected ? { gesture: 'priceChange', subject: asked.line.name } : null);
  // Somebody may have changed the line while a manager was looked for.
  const plan = approval && planNow()?.plan;
  if (!plan) return;

  const split = page.attempt('Non è stato possibile separare la riga', () =>
    doSplitOrderItem(db, { itemId, ...plan, priceSigner: approval.signer }),
  );
  if (!split) return;
  const pieceId = split.result;
  page.selection.clear();
  page.selection.toggle([pieceId]);
  onSplit?.(pieceId);
}
