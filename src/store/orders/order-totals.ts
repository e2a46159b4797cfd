import { basisPointsToOrderItemVatRate } from '../../domain/money/vat-basis-points';
import type { DiscountLine } from '../../domain/order-lines/order-discount';
import { computeOrderTotals, type TotalsItem } from '../../domain/order-lines/order-totals';
import { toSafeCents } from '../../domain/payments/allocation/safe-cents';
import type { LocalDb } from '../local-db';
import { cachedRead } from '../read-cache';
import { readItems, type WorkOrderItem } from './work-order-item';

export interface OrderTotals {
  subtotalCents: number;
  totalCents: number;
}

export const orderTotals = (db: LocalDb, orderId: string): OrderTotals =>
  cachedRead(db, `totals:${orderId}`, () => orderTotalsOf(readItems(db, orderId)));

export function orderTotalsOf(items: readonly WorkOrderItem[]): OrderTotals {
  const { subtotalCents, totalCents } = computeOrderTotals(items.map(toTotalsItem));
  return {
    subtotalCents: toSafeCents('subtotalCents', subtotalCents),
    totalCents: toSafeCents('totalCents', totalCents),
  };
}

export const toTotalsItem = (item: WorkOrderItem): TotalsItem => ({
  id: item.id,
  parentOrderItemId: item.parentId,
  type: item.type,
  status: item.status,
  unitPriceCents: BigInt(item.unitPriceCents),
  quantity: item.quantity,
});

/** With its type, so that a discount spares the gift cards. */
export const toDiscountBaseLine = (item: WorkOrderItem): DiscountLine => ({
  type: item.type,
  vatRate: basisPointsToOrderItemVatRate(item.vatRateBasisPoints),
  unitPriceCents: BigInt(item.unitPriceCents),
  quantity: item.quantity,
});
