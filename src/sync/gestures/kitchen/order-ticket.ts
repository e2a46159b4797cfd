import { courseMarkersOnSheet, courseOf } from '../../../domain/order-lines/courses';
import { groupIdenticalLines, type LineEntry } from '../../../domain/order-lines/line-groups';
import { lineIdentityKey } from '../../../domain/order-lines/line-identity';
import { modifierUnitsPerDish } from '../../../domain/order-lines/modifiers';
import { isLive } from '../../../domain/order-lines/order-item';
import type { WorkOrder } from '../../../store/orders/work-order';
import type { WorkOrderItem } from '../../../store/orders/work-order-item';
import { courseLinesOf } from '../lines/line-places';
import type { TicketContext } from './ticket-context';

export interface TicketModifier {
  name: string;
  /** For each dish. */
  quantity: number;
  primaryDepartmentIds?: readonly string[];
  secondaryDepartmentIds?: readonly string[];
}

export interface TicketItem {
  name: string;
  quantity: number;
  note: string | null;
  /** The departments that cook it. */
  primaryDepartmentIds: readonly string[];
  /** Those that only want to see it beside what they cook. */
  secondaryDepartmentIds: readonly string[];
  /** The heading of a course, not a dish. */
  courseMarker?: true;
  /** The guests' places, not a dish. */
  isCover?: true;
  modifiers: readonly TicketModifier[];
  /** The lines of the order that it stands for, where this till wrote the sheet. */
  lines?: readonly TicketLine[];
}

export interface TicketLine {
  id: string;
  quantity: number;
}

export interface TicketAddress {
  street: string | null;
  houseNumber: string | null;
  postalCode: string | null;
  city: string | null;
}

export type SheetKind = 'course' | 'reprint' | 'correction';

/** A kitchen sheet on its way to the printers, whether this till or the cloud made it. */
export interface OrderTicketPayload {
  /** The same sheet never prints twice. */
  dedupKey: string;
  orderId: string;
  terminalId?: string;
  firedAt: string;
  /** Dishes that the kitchen sees for the first time when absent. */
  kind?: SheetKind | 'ticket';
  courseName?: string;
  floorName?: string | null;
  tableName?: string | null;
  channel?: string;
  customerName?: string;
  pickupAt?: string;
  deliveryAddress?: TicketAddress;
  people?: number;
  items: readonly TicketItem[];
}

export interface OrderOnSheet {
  order: WorkOrder;
  context: TicketContext;
  /** Every line of the order, as `readItems` lists them. */
  allItems: readonly WorkOrderItem[];
}

export const tillSheetDedupKey = (orderId: string, kind: SheetKind, at: string) => `${orderId}:${kind}:${at}`;

export const tillCourseDedupKey = (orderId: string, courseItemId: string, printedAt: string) =>
  `${orderId}:course:${courseItemId}:${printedAt}`;

/** The sheet of dishes that go to the kitchen now; `rows` are those dishes and their modifiers. */
export function buildTillTranchePayload(
  sheet: OrderOnSheet & { rows: readonly WorkOrderItem[]; firedAt: string },
): OrderTicketPayload {
  const { order, firedAt, allItems, rows } = sheet;
  return {
    dedupKey: `${order.id}:${firedAt}`,
    firedAt,
    ...headerOf(sheet),
    items: ticketItems(allItems, rows, { showsCourses: true }),
  };
}

/** A sheet of dishes that the kitchen has seen, or of a course that it should start. */
export function buildTillItemIdsPayload(
  sheet: OrderOnSheet & {
    itemIds: readonly string[];
    printedAt: string;
    kind: SheetKind;
    dedupKey: string;
    courseName?: string;
  },
): OrderTicketPayload {
  const { allItems, itemIds, printedAt, kind, dedupKey, courseName } = sheet;
  const dishes = new Set(itemIds);
  const rows = allItems.filter((row) =>
    row.parentId === null ? dishes.has(row.id) : dishes.has(row.parentId) && isLive(row),
  );
  return {
    dedupKey,
    firedAt: printedAt,
    kind,
    courseName,
    ...headerOf(sheet),
    items: ticketItems(allItems, rows, { showsCourses: kind !== 'course' }),
  };
}

function headerOf({ order, context }: OrderOnSheet) {
  const address: TicketAddress = {
    street: order.deliveryStreet,
    houseNumber: order.deliveryHouseNumber,
    postalCode: order.deliveryPostalCode,
    city: order.deliveryCity,
  };
  return {
    orderId: order.id,
    ...context,
    channel: order.channel,
    customerName: order.customerName ?? undefined,
    pickupAt: order.scheduledAt ?? order.expectedAt ?? undefined,
    deliveryAddress: Object.values(address).some((part) => part !== null) ? address : undefined,
    people: order.people > 0 ? order.people : undefined,
  };
}

type Modifier = WorkOrderItem & { unitsPerDish: number };

function ticketItems(
  allItems: readonly WorkOrderItem[],
  rows: readonly WorkOrderItem[],
  { showsCourses }: { showsCourses: boolean },
): TicketItem[] {
  const dishIds = new Set(rows.filter((row) => row.parentId === null).map((dish) => dish.id));
  const modifiersOf = (dish: WorkOrderItem) => rows.filter((row) => row.parentId === dish.id).map(perDish(dish));
  const lines = courseLinesOf(allItems);
  const courses = courseOf(lines);
  const markers = showsCourses ? courseMarkersOnSheet(lines, dishIds) : new Set<string>();

  const entries = allItems
    .filter(({ id }) => dishIds.has(id) || markers.has(id))
    .map((parent) => ({ parent, children: modifiersOf(parent) }));
  // The name counts too: the operator may have named two dishes of one product differently.
  const keyOf = ({ parent, children }: LineEntry<WorkOrderItem, Modifier>) =>
    parent.name +
    lineIdentityKey({ ...parent, vatRate: parent.vatRateBasisPoints }, children, {
      withCourse: true,
      courseMarkerId: courses.get(parent.id),
    });
  const quantities = new Map(allItems.map(({ id, quantity }) => [id, quantity]));
  return groupIdenticalLines(entries, keyOf).map(({ parent, children, sourceIds }) =>
    markers.has(parent.id)
      ? courseHeading(parent)
      : {
          ...dishOnSheet(parent, children),
          lines: sourceIds.map((id) => ({ id, quantity: quantities.get(id)! })),
        },
  );
}

const perDish =
  ({ quantity }: WorkOrderItem) =>
  (modifier: WorkOrderItem): Modifier => ({
    ...modifier,
    unitsPerDish: modifierUnitsPerDish({ childQuantity: modifier.quantity, parentQuantity: quantity }),
  });

const courseHeading = ({ name }: WorkOrderItem): TicketItem => ({
  name,
  quantity: 1,
  note: null,
  primaryDepartmentIds: [],
  secondaryDepartmentIds: [],
  modifiers: [],
  courseMarker: true,
});

/** What its line and its modifiers say of a dish now. */
export const dishAsItStands = (dish: WorkOrderItem, lines: readonly WorkOrderItem[]): TicketItem =>
  dishOnSheet(dish, lines.filter((line) => line.parentId === dish.id && isLive(line)).map(perDish(dish)));

const dishOnSheet = (dish: WorkOrderItem, modifiers: readonly Modifier[]): TicketItem => ({
  name: dish.name,
  quantity: dish.quantity,
  note: dish.note,
  ...(dish.type === 'cover' && { isCover: true }),
  primaryDepartmentIds: dish.primaryDepartmentIds,
  secondaryDepartmentIds: dish.secondaryDepartmentIds,
  modifiers: modifiers.map(({ name, unitsPerDish, primaryDepartmentIds, secondaryDepartmentIds }) => ({
    name,
    quantity: unitsPerDish,
    primaryDepartmentIds,
    secondaryDepartmentIds,
  })),
});
