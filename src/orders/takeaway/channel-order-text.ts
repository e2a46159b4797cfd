import { fulfillmentEta, fulfillmentMinutesText } from '../../domain/customers/fulfilment-texts';
import { compareText } from '../../domain/text-order';
import type { WorkOrder } from '../../store/orders/work-order';

type Ready = Pick<WorkOrder, 'expectedAt' | 'scheduledAt'>;
type Told = Ready & Pick<WorkOrder, 'customerName' | 'deliveryPostalCode' | 'deliveryStreet'>;

/** When the order is due. */
export const sortAtOf = ({ expectedAt, scheduledAt }: Ready) => expectedAt ?? scheduledAt;

/** What lists say of an order that leaves the house. */
export function channelOrderRowText(order: Told, now: Date) {
  const { label, minutesRemaining, late } = fulfillmentEta(order, now);
  const address = [order.deliveryStreet, order.deliveryStreet && order.deliveryPostalCode].filter(Boolean);
  return {
    nameLabel: order.customerName || 'senza nome',
    etaLabel: minutesRemaining === null ? label : `${label} · ${fulfillmentMinutesText(minutesRemaining)}`,
    late,
    addressLabel: address.join(' · ') || null,
    sortAt: sortAtOf(order),
  };
}

interface Due {
  id: string;
  sortAt: string | null;
}

/** What is due first comes first; orders that have no time yet come last. */
export const sortChannelOrders = <Row extends Due>(rows: readonly Row[]): Row[] =>
  rows.toSorted((one, other) => dueMs(one) - dueMs(other) || compareText(one.id, other.id));

const dueMs = ({ sortAt }: Due) => Date.parse(sortAt ?? '') || Number.MAX_SAFE_INTEGER;
