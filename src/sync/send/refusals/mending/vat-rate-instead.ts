import { orderItemVatRateToBasisPoints } from '../../../../domain/money/vat-basis-points';
import { readVatRates } from '../../../../store/catalogue/readers/menus';
import { productAtChannelPrice } from '../../../../store/catalogue/readers/product-at-channel-price';
import type { LocalDb } from '../../../../store/local-db';
import { readItem } from '../../../../store/orders/work-order-item';
import { readOrder } from '../../../../store/orders/work-order';

/** For a dish sold at a rate that the location no longer has: what it is sold at now, or else the nearest. Null without any. */
export function vatRateInstead(db: LocalDb, locationId: string, gone: number, lineId: string): number | null {
  const rates = readVatRates(db, locationId)
    .map(({ basisPoints }) => basisPoints)
    .filter((rate) => rate !== gone)
    .sort((a, b) => Math.abs(a - gone) - Math.abs(b - gone));
  const present = presentRateOf(db, locationId, lineId);
  return present !== null && rates.includes(present) ? present : (rates[0] ?? null);
}

function presentRateOf(db: LocalDb, locationId: string, lineId: string): number | null {
  const line = readItem(db, lineId);
  const channel = line && readOrder(db, line.orderId)?.channel;
  if (!channel || line.productId === null) return null;
  const product = productAtChannelPrice(db, { locationId, channel }, line.productId);
  const percent = product?.vatRatePercent ?? product?.askPrice?.vatRatePercent;
  return percent === undefined ? null : orderItemVatRateToBasisPoints(percent);
}
