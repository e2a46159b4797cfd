import type { OrderItemType } from '../../../domain/order-lines/order-item';
import type { LocalDb } from '../../../store/local-db';
import { readItems, upsertItem } from '../../../store/orders/work-order-item';
import { settledCentsOf } from '../../../store/payments/collected-money';
import { updateItemPriceCommand } from '../../outbox/commands/order-commands';
import { rewriteOrder, type ForwardedGesture } from '../gesture';
import { orphanedDiscountRates } from '../lines/discount-guard';
import { changeItem } from '../lines/live-item';
import { refuseHugeTotal } from '../lines/total-guard';

export type PriceRefusal = 'not_a_priced_row' | 'order_already_paid' | 'orphans_discount';

export class PriceChangeRefusedError extends Error {
  override readonly name = 'PriceChangeRefusedError';
  readonly reason: PriceRefusal;

  constructor(reason: PriceRefusal, message: string) {
    super(message);
    this.reason = reason;
  }
}

const PRICED_TYPES: readonly OrderItemType[] = ['standard', 'free', 'cover'];

export function doUpdateItemPrice(
  db: LocalDb,
  itemId: string,
  unitPriceCents: number,
  forwarded?: ForwardedGesture,
): void {
  if (!Number.isSafeInteger(unitPriceCents) || unitPriceCents < 0) {
    throw new Error(`Price ${unitPriceCents} is not a non-negative integer`);
  }
  changeItem(db, itemId, forwarded, ({ item, order }, on, queue) => {
    if (!PRICED_TYPES.includes(item.type)) {
      throw new PriceChangeRefusedError(
        'not_a_priced_row',
        `Row ${itemId} is a ${item.type} marker and has no editable price`,
      );
    }
    if (settledCentsOf(db, order.id) > 0) {
      throw new PriceChangeRefusedError('order_already_paid', `Order ${order.id} already has a payment`);
    }
    const priced = { ...item, unitPriceCents };
    const lines = readItems(db, order.id);
    const orphaned = orphanedDiscountRates(
      lines,
      lines.map((line) => (line.id === item.id ? priced : line)),
    );
    if (orphaned !== null) {
      throw new PriceChangeRefusedError(
        'orphans_discount',
        `Price change would orphan the discount at VAT rate ${orphaned}`,
      );
    }
    upsertItem(db, priced);
    rewriteOrder(db, order, on);
    refuseHugeTotal(db, order.id);
    queue(updateItemPriceCommand({ ...on, unitPriceCents }));
  });
}
