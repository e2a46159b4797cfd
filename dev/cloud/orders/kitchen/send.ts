import type { CloudContext } from '../../context';
import { isLive } from '../bill';
import { dishesOfCourse, isCourse, isDish, linesOf, modifiersOf } from '../lines/order-lines';
import { refuseOrder } from '../order';
import type { OrderLineRecord, OrderRecord } from '../records';
import { sendSheet } from './sheet';

interface SubmitOrder {
  printMode?: 'noprint' | 'print' | 'reprint' | null;
  reprintSingleSheet?: boolean | null;
  itemIds?: string[] | null;
  printedByTerminal?: boolean | null;
}

/** The kitchen cooks the dishes and hears for how many. */
const goesToKitchen = (line: OrderLineRecord) => isDish(line) || (line.type === 'cover' && line.quantity > 0);

/** Sends new lines to the kitchen: those that the till names, or all. */
export function submitOrder(context: CloudContext, order: OrderRecord, input: SubmitOrder): Partial<OrderRecord> {
  const { state, nextInstant } = context;
  const lines = linesOf(state, order.id);
  const named = new Set(input.itemIds ?? lines.map(({ id }) => id));
  if (input.itemIds && lines.some((line) => named.has(line.id) && !isLive(line))) {
    throw refuseOrder('invalid_item_transition');
  }
  const forKitchen = lines.filter((line) => goesToKitchen(line) && isLive(line));
  const there = forKitchen.filter(({ status }) => status !== 'new');
  // Covers go with whatever is sent: the till knows that line by an id of its own.
  const sent = forKitchen.filter(({ id, status, type }) => status === 'new' && (named.has(id) || type === 'cover'));
  const { printMode, reprintSingleSheet } = input;
  if (printMode === 'reprint' && sent.length > 0 && reprintSingleSheet == null) {
    throw refuseOrder('reprint_sheet_choice_required');
  }
  for (const line of sent.flatMap((dish) => [dish, ...modifiersOf(lines, dish)])) {
    if (line.status === 'new') state.orderLines.put({ ...line, status: 'fired' });
  }
  if (!input.printedByTerminal && printMode !== 'noprint') {
    const at = nextInstant();
    const onOneSheet = printMode === 'reprint' && reprintSingleSheet;
    if (printMode === 'reprint') {
      sendSheet(context, order, { kind: 'reprint', at, dishes: onOneSheet ? [...there, ...sent] : there });
    }
    if (!onOneSheet) sendSheet(context, order, { at, dishes: sent });
  }
  return { kitchenReleaseAt: null };
}

interface SendOrderCourse {
  courseItemId: string;
  printedByTerminal?: boolean | null;
}

/** Tells the kitchen to go on with a course. */
export function sendCourse(
  context: CloudContext,
  order: OrderRecord,
  { courseItemId, printedByTerminal }: SendOrderCourse,
): void {
  const { state, nextInstant } = context;
  const lines = linesOf(state, order.id);
  const course = lines.find((line) => line.id === courseItemId && isCourse(line));
  if (!course) throw refuseOrder('course_not_found');
  const dishes = dishesOfCourse(lines, course);
  if (dishes.length === 0) throw refuseOrder('course_has_no_items');
  const coursePrintedAt = nextInstant();
  for (const line of [course, ...dishes]) state.orderLines.put({ ...line, coursePrintedAt });
  if (!printedByTerminal) sendSheet(context, order, { kind: 'course', course, at: coursePrintedAt, dishes });
}
