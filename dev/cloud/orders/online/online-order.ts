import type { SalesChannel } from '../../../../src/api/schema-enums';
import { MINUTE_MS } from '../../../../src/domain/time/time-zone';
import type { CloudContext } from '../../context';
import { refusal } from '../../refusal';
import { totalOf } from '../bill';
import { setDelivery } from '../fulfilment';
import { submitOrder } from '../kitchen/send';
import { addItem } from '../lines/add';
import { linesOf } from '../lines/order-lines';
import { keepOrder } from '../order';
import { createOrder } from '../order-life';
import { linesOfAmount } from '../payments/payment-lines';
import type { FulfillmentState, OrderRecord } from '../records';

interface PlaceOnlineOrder {
  locationId: string;
  channel: SalesChannel;
  customerName: string;
  customerPhone: string;
  productIds: readonly string[];
  isPaid: boolean;
  scheduledAt?: string | null;
  street?: string | null;
  houseNumber?: string | null;
  postalCode?: string | null;
  city?: string | null;
}

const COOKING_MINUTES = 30;

const instantOf = (ms: number) => new Date(ms).toISOString();

/** What a guest wants later reaches the kitchen in time for that, everything else at once. */
export function placeOnlineOrder(input: PlaceOnlineOrder, context: CloudContext) {
  const { locationId, channel, customerName, customerPhone, productIds, isPaid, scheduledAt = null } = input;
  const { state, clock } = context;
  const settings = state.locations.get(locationId)!.onlineOrders.find((known) => known.channel === channel);
  if (!settings?.enabled || settings.paused) throw refusal('ORDERS_VALIDATION_ERROR', 'online_orders_paused');

  const id = clock.newId();
  createOrder({ id, locationId, channel, people: 0 }, context);
  const created = state.orders.get(id)!;
  const zone = state.deliveryZones
    .where('locationId', locationId)
    .find(({ postalCodes }) => channel === 'delivery' && postalCodes.includes(input.postalCode ?? ''));
  const delivery = channel === 'delivery' && setDelivery(context, created, { ...input, deliveryZoneId: zone?.id });
  for (const productId of productIds) {
    addItem(context, created, { id: clock.newId(), productId, quantity: 1, modifierOptionIds: [] });
  }

  const minutes = COOKING_MINUTES + (zone?.extraMinutes ?? 0);
  const dueMs = scheduledAt === null ? clock.now() + minutes * MINUTE_MS : Date.parse(scheduledAt);
  const releaseMs = dueMs - minutes * MINUTE_MS;
  const order: OrderRecord = {
    ...created,
    ...delivery,
    origin: 'online',
    customerName,
    customerPhone,
    scheduledAt,
    expectedAt: instantOf(dueMs),
    kitchenReleaseAt: releaseMs > clock.now() ? instantOf(releaseMs) : null,
  };
  if (order.kitchenReleaseAt === null) submitOrder(context, order, {});
  if (isPaid) payOnline(context, order);
  return keepOrder(context, order);
}

function payOnline({ state, clock, nextInstant }: CloudContext, { id: orderId, locationId }: OrderRecord): void {
  const lines = linesOf(state, orderId);
  const id = clock.newId();
  const amountCents = totalOf(lines);
  state.payments.put({
    id,
    orderId,
    locationId,
    idempotencyKey: id,
    mode: 'full',
    status: 'completed',
    method: 'gateway',
    emissionType: 'receipt',
    amountCents,
    splitParts: null,
    partsCovered: null,
    createdAt: nextInstant(),
    lines: linesOfAmount(amountCents, lines, []),
  });
}

/** An order that was to wait is cooked from the moment that the kitchen takes it up. */
export const setFulfillmentState = (
  context: CloudContext,
  order: OrderRecord,
  { state }: { state: FulfillmentState },
): Partial<OrderRecord> => ({
  fulfillmentState: state,
  ...(order.kitchenReleaseAt !== null && submitOrder(context, order, {})),
});
