export const ORDER_ITEM_TYPES = [
  'standard',
  'cover',
  'discount',
  'free',
  'course',
  'delivery_fee',
  'gift_card',
] as const;
export type OrderItemType = (typeof ORDER_ITEM_TYPES)[number];

/** "ready" and "served" only ever come from the cloud. A deleted line stays in the order. */
export const ORDER_ITEM_STATUSES = ['new', 'fired', 'ready', 'served', 'deleted'] as const;
export type OrderItemStatus = (typeof ORDER_ITEM_STATUSES)[number];

/** An order line as the rules read it; each rule asks only for the fields it needs. */
export interface OrderItemView {
  id: string;
  /** The dish that this line is a modifier of. */
  parentOrderItemId: string | null;
  type: OrderItemType;
  status: OrderItemStatus;
  sortOrder: number;
  /** On a course marker the course product, null for the default course. */
  productId: string | null;
  name: string;
  /** VAT included; negative on a discount. */
  unitPriceCents: bigint;
  /** A modifier counts its units over the whole line, not for each dish. */
  quantity: number;
  /** Whole percent. */
  vatRate: number;
  /** When the course of this marker was called. */
  coursePrintedAt: string | null;
}

/** Dishes belong to a course; covers go to the kitchen without one. */
export const isCookable = (type: OrderItemType) => type === 'standard' || type === 'free';

export const goesToKitchen = (type: OrderItemType) => isCookable(type) || type === 'cover';

export const KITCHEN_ITEM_TYPES: readonly OrderItemType[] = ORDER_ITEM_TYPES.filter(goesToKitchen);

/** The line that takes money onto a bill which has become lower than what was paid. */
export const DIFFERENCE_NAME = 'Differenza di conto';

export const isLive = (line: Pick<OrderItemView, 'status'>) => line.status !== 'deleted';

export const isTopLevel = (line: Partial<Pick<OrderItemView, 'parentOrderItemId'>>) => line.parentOrderItemId == null;

export const grossOf = (line: Pick<OrderItemView, 'unitPriceCents' | 'quantity'>) =>
  line.unitPriceCents * BigInt(line.quantity);

type KitchenCountLine = Pick<OrderItemView, 'type' | 'status'> & Partial<Pick<OrderItemView, 'parentOrderItemId'>>;

const countNew = (lines: readonly KitchenCountLine[], counts: (type: OrderItemType) => boolean) =>
  lines.filter((line) => line.status === 'new' && isTopLevel(line) && counts(line.type)).length;

/** How many lines the next send takes to the kitchen. */
export const newKitchenLineCount = (lines: readonly KitchenCountLine[]) => countNew(lines, goesToKitchen);

/** How many of them somebody has to cook. */
export const newDishCount = (lines: readonly KitchenCountLine[]) => countNew(lines, isCookable);
