import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { SalesChannel } from '../../api/schema-enums';
import { accountQrDoneText, readAccountQr, type AccountQrOutcome } from '../../customers/scanner/read-account-qr';
import { log } from '../../platform/log';
import { syncContacts } from '../../store/catalogue/syncs/sync-lists';
import { readContactsOfCustomer } from '../../store/customers/contacts';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId, type WorkOrder } from '../../store/orders/work-order';
import {
  doSetOrderCustomer,
  doSetOrderPickup,
  type PickupRequest,
} from '../../sync/gestures/fulfilment/order-customer';
import { cardOnOrderText } from './card-texts';

export interface CardRequest {
  locationId: string;
  orderId: string;
  channel: SalesChannel;
  token: string;
}

export type CardResult =
  | { kind: 'text'; text: string }
  /** Where it goes has to be chosen too, so nothing is written yet. */
  | { kind: 'pickDelivery'; customerId: string; notice: string | null };

const say = (text: string): CardResult => ({ kind: 'text', text });

/** Puts the customer whose card was read onto the order. Never fails: what went wrong is told. */
export async function readCardOntoOrder(
  executor: GraphqlExecutor,
  db: LocalDb,
  request: CardRequest,
): Promise<CardResult> {
  const { locationId, channel, token } = request;
  const reading = await readAccountQr(executor, db, { locationId, token });
  if (reading.kind !== 'ok') return say(reading.text);
  const { outcome, customerId } = reading;
  const customer = readCustomer(db, locationId, customerId);
  if (customer === null) return say('La scheda del cliente non è arrivata sulla cassa: riprova tra poco.');
  const name = customerLabel(customer, 'Il cliente');
  if (channel === 'delivery') return { kind: 'pickDelivery', customerId, notice: accountQrDoneText(outcome, name) };
  try {
    const isFresh = channel === 'takeaway' && (await syncContacts(executor, db, locationId)).status === 'applied';
    return say(putOnOrder(db, request, { customer, name, outcome, isFresh }));
  } catch (error) {
    log.error('cassa: tessera letta, cliente non messo sull’ordine', error);
    return say(
      `${name}: la tessera è letta, ma il cliente non è finito sull’ordine. Sceglilo dal riquadro dell’ordine.`,
    );
  }
}

interface ReadCard {
  customer: CustomerRecord;
  name: string;
  outcome: AccountQrOutcome;
  /** The cloud has just told the customer's phone. */
  isFresh: boolean;
}

function putOnOrder(
  db: LocalDb,
  { locationId, orderId: askedId, channel }: CardRequest,
  { customer, name, outcome, isFresh }: ReadCard,
): string {
  const orderId = resolveOrderId(db, askedId) ?? askedId;
  const order = readOrder(db, orderId);
  const previousId = order?.customerId ?? null;
  const already = previousId === customer.id;
  const previous = previousId === null || already ? null : readCustomer(db, locationId, previousId);
  const previousName = previousId === null || already ? null : customerLabel(previous ?? {}, 'un altro cliente');
  let pickupUpdated = false;
  if (channel === 'takeaway') {
    if (order === null) throw new Error(`Order ${orderId} is not on this till`);
    const phone = phoneOf(db, locationId, customer.id);
    const pickup = takeawayPickup(
      order,
      locationId,
      { id: customer.id, name: customerLabel(customer, ''), phone },
      isFresh,
    );
    if (pickup) doSetOrderPickup(db, pickup);
    pickupUpdated = pickup !== null;
  } else if (!already) {
    doSetOrderCustomer(db, { orderId, locationId, customerId: customer.id });
  }
  return cardOnOrderText({ outcome, name, already, previousName, pickupUpdated });
}

const phoneOf = (db: LocalDb, locationId: string, customerId: string): string | null =>
  readContactsOfCustomer(db, locationId, customerId).find(({ phone }) => phone)?.phone ?? null;

type Pickup = Pick<WorkOrder, 'id' | 'customerId' | 'customerName' | 'customerPhone' | 'scheduledAt'>;

/** Who fetches the order, for a card that was read; null when that is what it says already. */
export function takeawayPickup(
  order: Pickup,
  locationId: string,
  customer: { id: string; name: string; phone: string | null },
  isFresh: boolean,
): PickupRequest | null {
  // A customer whom this till knows no number of may have one that it hasn't heard.
  const customerPhone = customer.phone ?? (isFresh ? null : order.customerPhone);
  const isSame =
    order.customerId === customer.id && order.customerName === customer.name && order.customerPhone === customerPhone;
  if (isSame) return null;
  return {
    orderId: order.id,
    locationId,
    customerId: customer.id,
    customerName: customer.name,
    customerPhone,
    scheduledAt: order.scheduledAt,
  };
}
