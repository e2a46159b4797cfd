import { leavesOut } from '../../domain/catalogue/left-out';
import { courseOf } from '../../domain/order-lines/courses';
import type { OrderItemType } from '../../domain/order-lines/order-item';
import { computeLineTotals } from '../../domain/order-lines/order-totals';
import { depositRows, type DepositRow } from '../../domain/payments/past-payments';
import { atTime } from '../../domain/time/clock-time';
import type { LocalDb } from '../../store/local-db';
import { toTotalsItem } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItems, type WorkOrderItem } from '../../store/orders/work-order-item';
import { paidRuleOf } from '../../store/payments/paid-lines';
import { cachedRead } from '../../store/read-cache';
import { orderPaymentHistory, paidItemQuantitiesOf } from '../../store/payments/payment-history';
import { courseLinesOf } from '../../sync/gestures/lines/line-places';
import {
  arrangeForDrag,
  buildOrderLines,
  isDraggable,
  type DiscountTotalLine,
  type ItemLine,
} from '../../sync/gestures/lines/register-lines';
import { formatEuro } from '../../ui/kit/text/euro';
import { lineCanStep, orderHasDiscount } from '../selection/line-can-step';

/** A line as its row shows it. Only plain values: a row is drawn again when one of them changes. */
export interface ListedLine {
  id: string;
  type: OrderItemType;
  name: string;
  quantity: number;
  totalCents: number;
  paidQuantity: number;
  /** Whether the kitchen has it already. */
  isSent: boolean;
  canStep: boolean;
  canMove: boolean;
  /** Whether it stands in the course that new lines join; null when none was chosen. */
  inActiveCourse: boolean | null;
  note: string;
  /** One line of text for each. */
  modifiers: string;
  /** On a course marker that was called. */
  called: string;
}

interface ListedOrder {
  isOpen: boolean;
  lines: ListedLine[];
  ids: string[];
  discount: DiscountTotalLine | null;
  deposits: DepositRow[];
}

export const readListedOrder = (db: LocalDb, orderId: string, activeCourseId: string | null): ListedOrder =>
  cachedRead(db, `listed-order:${orderId}:${activeCourseId}`, () => listOrder(db, orderId, activeCourseId));

function listOrder(db: LocalDb, askedId: string, activeCourseId: string | null): ListedOrder {
  // The cloud may have renamed the order since the register read it.
  const orderId = resolveOrderId(db, askedId) ?? askedId;
  const items = readItems(db, orderId);
  const isOpen = readOrder(db, orderId)?.status === OPEN_ORDER_STATUS;
  const { leading, sortable, trailing, discount } = arrangeForDrag(buildOrderLines(items));
  const toListedLine = lineLister(db, items, paidItemQuantitiesOf(db, orderId), isOpen, activeCourseId);
  const lines = [...leading, ...sortable, ...trailing].map(toListedLine);
  return {
    isOpen,
    lines,
    ids: lines.map(({ id }) => id),
    discount,
    deposits: depositRows(orderPaymentHistory(db, orderId)),
  };
}

function lineLister(
  db: LocalDb,
  items: readonly WorkOrderItem[],
  paidQuantities: ReadonlyMap<string, number>,
  isOpen: boolean,
  activeCourseId: string | null,
) {
  const totals = computeLineTotals(items.map(toTotalsItem));
  const byId = new Map(items.map((item) => [item.id, item]));
  const discounted = orderHasDiscount(items);
  const courses = activeCourseId === null ? null : courseOf(courseLinesOf(items));
  return (line: ItemLine): ListedLine => {
    const item = byId.get(line.id)!;
    return {
      id: line.id,
      type: line.type,
      name: line.name,
      quantity: line.quantity,
      totalCents: Number(totals.get(line.id)),
      paidQuantity: paidQuantities.get(line.id) ?? 0,
      isSent: line.status !== 'new',
      canStep: isOpen && lineCanStep(item, { isPaid: paidRuleOf(db, item) !== null, discounted }),
      canMove: isOpen && isDraggable(line),
      inActiveCourse: courses && courses.get(line.id) === activeCourseId,
      note: line.note ?? '',
      modifiers: together(line.modifiers).map(modifierText).join('\n'),
      called: line.coursePrintedAt === null ? '' : `annuncio richiesto ${atTime(line.coursePrintedAt)}`.trim(),
    };
  };
}

type ModifierLine = ItemLine['modifiers'][number];

/** An option that was chosen twice lies in the order as two lines. */
function together(modifiers: readonly ModifierLine[]): ModifierLine[] {
  const byLook = new Map<string, ModifierLine>();
  for (const modifier of modifiers) {
    const look = `${modifier.unitPriceCents} ${modifier.name}`;
    const quantity = modifier.quantity + (byLook.get(look)?.quantity ?? 0);
    byLook.set(look, { ...modifier, quantity });
  }
  return [...byLook.values()];
}

/** «+ 1× Senza noci» could be read as one more. */
const modifierText = ({ name, quantity, unitPriceCents }: ModifierLine) =>
  `${leavesOut(name) ? '' : `+ ${quantity}× `}${name}${unitPriceCents === 0 ? '' : ` ${formatEuro(unitPriceCents * quantity)}`}`;
