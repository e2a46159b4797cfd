import {
  grossOf,
  isLive,
  isTopLevel,
  ORDER_ITEM_STATUSES,
  ORDER_ITEM_TYPES,
  type OrderItemStatus,
  type OrderItemType,
} from './order-item';
import type { TotalsItem } from './order-totals';

export interface AggregatedDiscount {
  signedAmountCents: bigint;
  itemIds: string[];
  lineCount: number;
}

/** All discount lines of the order as the one row that the till shows. */
export function aggregateDiscountLines(lines: readonly TotalsItem[]): AggregatedDiscount | null {
  const discounts = lines.filter((line) => line.type === 'discount' && isTopLevel(line) && isLive(line));
  if (discounts.length === 0) return null;
  return {
    signedAmountCents: discounts.reduce((sum, line) => sum + grossOf(line), 0n),
    itemIds: discounts.map((line) => line.id),
    lineCount: discounts.length,
  };
}

/** A line whose type and status nobody has checked yet. */
export interface LooseLine {
  id: string;
  parentOrderItemId?: string | null;
  type: string;
  status: string;
  vatRate?: number | null;
  unitPriceCents?: number | bigint | null;
  quantity: number;
}

/** Leaves out the lines of a type or status that this till doesn't know. */
export const toDiscountLines = (lines: readonly LooseLine[]) =>
  lines.filter(isKnown).map((line) => ({
    id: line.id,
    parentOrderItemId: line.parentOrderItemId ?? null,
    type: line.type,
    status: line.status,
    vatRate: line.vatRate ?? 0,
    unitPriceCents: BigInt(line.unitPriceCents ?? 0),
    quantity: line.quantity,
  }));

const isKnown = (line: LooseLine): line is LooseLine & { type: OrderItemType; status: OrderItemStatus } =>
  (ORDER_ITEM_TYPES as readonly string[]).includes(line.type) &&
  (ORDER_ITEM_STATUSES as readonly string[]).includes(line.status);
