import { SalesChannel } from '../../api/schema-enums';
import { compareText } from '../../domain/text-order';
import { orderNumberText, orderPlaceText } from '../../orders/order-texts';
import { fulfillmentEta, fulfillmentMinutesText } from '../../printers/sheets/fulfilment-texts';
import { openOrdersForCaller } from '../../store/calls/callers';
import type { LocalDb } from '../../store/local-db';
import type { WorkOrder } from '../../store/orders/work-order';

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
  openOrdersForCaller(db, locationId, caller)
    .sort((one, other) => dueMs(one) - dueMs(other) || compareText(one.id, other.id))
    .map((order) => {
      const { label, minutesRemaining, late } = fulfillmentEta(order, now);
      const channel = order.channel === SalesChannel.Delivery ? order.channel : SalesChannel.Takeaway;
      return {
        id: order.id,
        title: `${orderPlaceText(false, null, channel)} · ${orderNumberText(order.displayNumber)}`,
        etaLabel: minutesRemaining === null ? label : `${label} · ${fulfillmentMinutesText(minutesRemaining)}`,
        late,
      };
    });

/** Orders that have no time yet come last. */
const dueMs = ({ expectedAt, scheduledAt }: WorkOrder) =>
  Date.parse(expectedAt ?? scheduledAt ?? '') || Number.MAX_SAFE_INTEGER;
