import { aggregateDiscountLines } from '../../../domain/order-lines/discount-lines';
import { isLive, type OrderItemType } from '../../../domain/order-lines/order-item';
import { toTotalsItem } from '../../../store/orders/order-totals';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';

export type ModifierLine = Pick<WorkOrderItem, 'id' | 'name' | 'quantity' | 'unitPriceCents'>;

export interface ItemLine extends ModifierLine, Pick<WorkOrderItem, 'type' | 'status' | 'note' | 'coursePrintedAt'> {
  kind: 'item';
  modifiers: ModifierLine[];
}

/** All the discounts of the order in one line. */
export interface DiscountTotalLine {
  kind: 'discount';
  signedAmountCents: number;
  itemIds: string[];
  lineCount: number;
}

/** An order as the operator reads it. */
export type OrderLine = ItemLine | DiscountTotalLine;

export const DRAGGABLE_LINE_TYPES: readonly OrderItemType[] = ['standard', 'free', 'course'];

export const isDraggable = (line: { type: OrderItemType }) => DRAGGABLE_LINE_TYPES.includes(line.type);

/** Covers stay in the order when nobody is left to pay them. */
export const isShownInRegister = (line: Pick<WorkOrderItem, 'type' | 'quantity'>) =>
  line.type !== 'cover' || line.quantity !== 0;

export const selectionHasCover = (lines: readonly WorkOrderItem[], selectedIds: readonly string[]) =>
  lines.some((line) => line.type === 'cover' && selectedIds.includes(line.id));

export function buildOrderLines(lines: readonly WorkOrderItem[]): OrderLine[] {
  const live = lines.filter((line) => isLive(line) && isShownInRegister(line));
  const modifiers = new Map<string, ModifierLine[]>();
  for (const { id, parentId, name, quantity, unitPriceCents } of live) {
    if (parentId === null) continue;
    const modifier = { id, name, quantity, unitPriceCents };
    const siblings = modifiers.get(parentId);
    if (siblings) siblings.push(modifier);
    else modifiers.set(parentId, [modifier]);
  }

  const shown: OrderLine[] = [];
  const discounts: WorkOrderItem[] = [];
  for (const line of live) {
    if (line.type === 'discount') discounts.push(line);
    else if (line.parentId === null) shown.push(toItemLine(line, modifiers.get(line.id) ?? []));
  }
  const discount = aggregateDiscountLines(discounts.map(toTotalsItem));
  if (discount) {
    shown.push({ kind: 'discount', ...discount, signedAmountCents: Number(discount.signedAmountCents) });
  }
  return shown;
}

const toItemLine = (line: WorkOrderItem, modifiers: ModifierLine[]): ItemLine => ({
  kind: 'item',
  id: line.id,
  type: line.type,
  status: line.status,
  name: line.name,
  note: line.note,
  quantity: line.quantity,
  unitPriceCents: line.unitPriceCents,
  coursePrintedAt: line.coursePrintedAt,
  modifiers,
});

export interface DragArrangement {
  leading: ItemLine[];
  sortable: ItemLine[];
  trailing: ItemLine[];
  discount: DiscountTotalLine | null;
}

/** What the operator may drag, between the lines that keep their place above and below. */
export function arrangeForDrag(lines: readonly OrderLine[]): DragArrangement {
  const arrangement: DragArrangement = { leading: [], sortable: [], trailing: [], discount: null };
  for (const line of lines) {
    if (line.kind === 'discount') arrangement.discount = line;
    else if (line.type === 'cover') arrangement.leading.push(line);
    else if (isDraggable(line)) arrangement.sortable.push(line);
    else arrangement.trailing.push(line);
  }
  return arrangement;
}
