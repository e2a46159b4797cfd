import { SalesChannel } from '../../api/schema-enums';
import { orderNumberText, orderPlaceText } from '../../orders/order-texts';
import { channelOrderRowText, sortChannelOrders } from '../../orders/takeaway/channel-order-text';
import { openOrdersForCaller } from '../../store/calls/callers';
import type { LocalDb } from '../../store/local-db';

export interface CallerOrder {
  id: string;
  title: string;
  etaLabel: string;
  late: boolean;
}

/** What somebody may be calling about, what is due first first. */
export const callerOrders = (
  db: LocalDb,
  locationId: string,
  caller: Parameters<typeof openOrdersForCaller>[2],
  now: Date,
): CallerOrder[] =>
  sortChannelOrders(
    openOrdersForCaller(db, locationId, caller).map((order) => ({ ...order, ...channelOrderRowText(order, now) })),
  ).map(({ id, channel, displayNumber, etaLabel, late }) => {
    const place = orderPlaceText(false, null, channel === SalesChannel.Delivery ? channel : SalesChannel.Takeaway);
    return { id, title: `${place} · ${orderNumberText(displayNumber)}`, etaLabel, late };
  });
