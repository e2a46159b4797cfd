import { graphql } from '../../../../src/api/graphql-executor';
import { MINUTE_MS } from '../../../../src/domain/time/time-zone';
import { askAs } from '../../ask-as';
import type { Cloud } from '../../cloud';
import { seededRandom } from '../../seeded-random';
import type { FulfillmentState, OrderRecord } from '../records';

export const PlaceOnlineOrderDocument = graphql<{ placeOnlineOrder: { id: string } }, { input: object }>(`
  mutation PlaceOnlineOrder($input: PlaceOnlineOrderInput!) {
    placeOnlineOrder(input: $input) {
      id
    }
  }
`);

export const SetFulfillmentStateDocument = graphql<{ setFulfillmentState: { id: string } }, { input: object }>(`
  mutation SetFulfillmentState($input: SetFulfillmentStateInput!) {
    setFulfillmentState(input: $input) {
      id
    }
  }
`);

const GUESTS = [
  { customerName: 'Sofia Grasso', customerPhone: '3489990101', street: 'Via Garibaldi', houseNumber: '4' },
  { customerName: 'Pietro Vallebona', customerPhone: '3489990102', street: 'Via Luccoli', houseNumber: '11' },
  { customerName: 'Ilaria Bruno', customerPhone: '3489990103', street: 'Vico Casana', houseNumber: '7' },
];
const DISHES = ['panissa-fritta', 'patate-fritte', 'torta-pasqualina', 'fritto-misto', 'tiramisu'];

const NEXT: Readonly<Record<FulfillmentState, FulfillmentState>> = {
  preparing: 'ready',
  ready: 'out',
  out: 'done',
  done: 'done',
};

function nextStateOf({ channel, fulfillmentState }: OrderRecord): FulfillmentState {
  const next = NEXT[fulfillmentState ?? 'preparing'];
  return next === 'out' && channel === 'takeaway' ? 'done' : next;
}

/** People at home order now and then, and what they ordered is cooked and brought to them. Answers how to end it. */
export function serveGuestsAtHome(cloud: Cloud, locationId: string, everyMs = 2 * MINUTE_MS): () => void {
  const house = askAs(cloud, 'marta');
  const random = seededRandom(cloud.clock.now());
  const oneOf = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]!;

  function orderSomething(): void {
    const isLater = random() < 0.3;
    const input = {
      ...oneOf(GUESTS),
      postalCode: '16123',
      city: 'Genova',
      locationId,
      channel: oneOf(['takeaway', 'delivery']),
      productIds: [oneOf(DISHES), oneOf(DISHES)],
      isPaid: random() < 0.5,
      scheduledAt: isLater ? new Date(cloud.clock.now() + 90 * MINUTE_MS).toISOString() : null,
    };
    // Refused while online orders are paused: the guest tries elsewhere.
    house(PlaceOnlineOrderDocument, { input });
  }

  function goOnCooking(): void {
    const now = new Date(cloud.clock.now()).toISOString();
    for (const order of cloud.state.orders.where('status', 'open')) {
      const { id: orderId, channel, kitchenReleaseAt, origin } = order;
      const isCooked = origin === 'online' && order.locationId === locationId && channel !== 'dine_in';
      if (!isCooked || order.fulfillmentState === 'done') continue;
      if (kitchenReleaseAt === null ? random() < 0.5 : kitchenReleaseAt > now) continue;
      const state = kitchenReleaseAt === null ? nextStateOf(order) : 'preparing';
      house(SetFulfillmentStateDocument, { input: { orderId, locationId, state } });
    }
  }

  const timer = setInterval(() => {
    goOnCooking();
    orderSomething();
  }, everyMs);
  timer.unref();
  return () => clearInterval(timer);
}
