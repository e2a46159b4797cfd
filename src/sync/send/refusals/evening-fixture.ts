import { executorAs } from '../../../../dev/cloud/executor-as';
import { newId } from '../../../platform/random/new-id';
import { replaceCatalog } from '../../../store/catalogue/catalogue-store';
import { syncDeliveryZones } from '../../../store/catalogue/syncs/sync-lists';
import { orderTotals } from '../../../store/orders/order-totals';
import { remainingCentsOf } from '../../../store/payments/collected-money';
import { applyBounds } from '../../engine/send-retry-limits';
import { doSubmitOrder } from '../../gestures/kitchen/submit-order';
import { doAddOrderItem } from '../../gestures/lines/add-item';
import type { LineGesture } from '../../gestures/lines/line-gesture';
import { flaggedCommands } from '../../outbox/queue/outbox-queries';
import { sendAll } from '../send-passes';
import { openTillWithCloud } from '../till-fixture';

const DISHES = {
  margherita: ['Margherita', 750, 'margherita'],
  polpo: ['Polpo e patate', 1400, 'polpo-e-patate'],
  tiramisu: ['Tiramisù', 600, 'tiramisu'],
} as const;

/** Bringing a dish to the door costs more. */
const delivered = (cents: number) => Math.round((cents * 1.1) / 10) * 10;

/** A table with a Margherita and a Polpo that the cloud knows of, on an evening on which the network goes. */
export async function openEvening(channel: 'dine_in' | 'delivery' = 'dine_in') {
  const till = openTillWithCloud();
  const { db, sender, cloud } = till;

  const add = (orderId: string, dish: keyof typeof DISHES, given: Partial<LineGesture> = {}): string => {
    const [name, cents, productId] = DISHES[dish];
    const unitPriceCents = channel === 'delivery' ? delivered(cents) : cents;
    const line = { name, unitPriceCents, vatRateBasisPoints: 1000, quantity: 1, productId };
    return doAddOrderItem(db, { orderId, ...line, ...given });
  };

  /** The network is back, until nothing leaves by itself any more. */
  async function drain(): Promise<void> {
    for (let pass = 0; pass < 80; pass++) {
      const heads = applyBounds(db, Date.now(), null);
      if (heads.length === 0) return;
      await sendAll(sender, db, heads);
    }
  }

  const executor = executorAs(cloud, 'marta');
  await syncDeliveryZones(executor, db, 'porto');
  const rates = [1000, 2200].map((basisPoints) => ({ id: String(basisPoints), payload: { basisPoints } as never }));
  replaceCatalog(db, 'vatRate', 'porto', rates, new Date().toISOString());

  const orderId = till.open(channel === 'dine_in' ? 'porto-tavolo-4' : null, channel);
  const pizza = add(orderId, 'margherita');
  const octopus = add(orderId, 'polpo');
  await drain();

  return {
    ...till,
    state: cloud.state,
    orderId,
    pizza,
    octopus,
    add,
    drain,
    locationId: 'porto',
    /** What the office or a colleague does to the same order. */
    elsewhere: <Input extends object>(document: unknown, input: Input) =>
      sender.execute(document as never, { input: { locationId: 'porto', ...input } } as never),
    paidElsewhere(cents: number) {
      const key = newId();
      const how = { mode: 'custom', amountCents: cents, chargedAmountCents: cents };
      return { id: key, idempotencyKey: key, orderId, method: 'cash', emissionType: 'receipt', ...how };
    },
    /** The dessert, the kitchen, the money, the door: what stands behind whatever was done before. */
    finish(): number {
      add(orderId, 'tiramisu');
      doSubmitOrder(db, orderId);
      const leftCents = remainingCentsOf(db, orderId, orderTotals(db, orderId).totalCents);
      till.pay(orderId, leftCents);
      return leftCents;
    },
    /** What a person is asked about. */
    asked: () => flaggedCommands(db).map(({ kind, rule }) => `${kind} ${rule}`),
  };
}

export type Evening = Awaited<ReturnType<typeof openEvening>>;
