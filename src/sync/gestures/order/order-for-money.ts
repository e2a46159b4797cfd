import type { SalesChannel } from '../../../api/schema-enums';
import type { ReceiptWireLine } from '../../../domain/payments/allocation/receipt-line';
import type { LocalDb } from '../../../store/local-db';
import type { WorkOrder } from '../../../store/orders/work-order';
import { doAddFreeItem } from '../prices/add-free-item';
import { doCreateOrder } from './order-life';

/** What food is sold at. */
const DEFAULT_RATE = 1000;

const NAME = 'Incasso di un conto già pagato';

/**
 * Opens an order for money that came in for a bill that takes nothing any more, with one line for each VAT rate that was paid
 * for.
 */
export function openOrderForMoney(
  db: LocalDb,
  { locationId, channel }: Pick<WorkOrder, 'locationId'> & { channel?: string },
  amountCents: number,
  paidFor: readonly Pick<ReceiptWireLine, 'grossCents' | 'vatRate'>[],
): string {
  const rates = new Map<number, number>();
  for (const { vatRate, grossCents } of paidFor) rates.set(vatRate, (rates.get(vatRate) ?? 0) + grossCents);
  if (rates.size === 0) rates.set(DEFAULT_RATE, amountCents);

  const place = { locationId, tableId: null, channel: (channel ?? 'takeaway') as SalesChannel };
  const orderId = doCreateOrder(db, { ...place, people: 0, note: NAME });
  for (const [vatRateBasisPoints, unitPriceCents] of rates) {
    if (unitPriceCents > 0) doAddFreeItem(db, { orderId, name: NAME, vatRateBasisPoints, unitPriceCents, quantity: 1 });
  }
  return orderId;
}
