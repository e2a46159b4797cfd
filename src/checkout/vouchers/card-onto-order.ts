import type { GraphqlExecutor } from '../../api/graphql-executor';
import type { SalesChannel } from '../../api/schema-enums';
import { accountQrDoneText, readAccountQr, type AccountQrOutcome } from '../../customers/scanner/read-account-qr';
import { log } from '../../platform/log';
import { syncContacts } from '../../store/catalogue/syncs/sync-lists';
import { customerLabel } from '../../store/customers/customer-label';
import { readCustomer } from '../../store/customers/customers';
import type { CustomerRecord } from '../../store/customers/records';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { readOrder, resolveOrderId, type WorkOrder } from '../../store/orders/work-order';
import {
  doSetOrderCustomer,
  doSetOrderPickup,
  type PickupRequest,
} from '../../sync/gestures/fulfilment/order-customer';
import { givenPhoneOf, numbersOf, recipientPhone } from '../fulfilment/recipient-phone';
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
  const customer = await onceDiskIsWell(() => readCustomer(db, locationId, customerId));
  if (customer === null) return say('La scheda del cliente non è arrivata sulla cassa: riprova tra poco.');
  const name = customerLabel(customer, 'Il cliente');
  if (channel === 'delivery') return { kind: 'pickDelivery', customerId, notice: accountQrDoneText(outcome, name) };
  try {
    if (channel === 'takeaway') await syncContacts(executor, db, locationId);
    return say(putOnOrder(db, request, { customer, name, outcome }));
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
}

function putOnOrder(
  db: LocalDb,
  { locationId, orderId: askedId, channel }: CardRequest,
  { customer, name, outcome }: ReadCard,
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
    const pickup = takeawayPickup(db, order, customer);
    if (pickup) doSetOrderPickup(db, pickup);
    pickupUpdated = pickup !== null;
  } else if (!already) {
    doSetOrderCustomer(db, { orderId, locationId, customerId: customer.id });
  }
  return cardOnOrderText({ outcome, name, already, previousName, pickupUpdated });
}

/** Who fetches the order, for a card that was read; null when that is what it says already. */
function takeawayPickup(db: LocalDb, order: WorkOrder, customer: CustomerRecord): PickupRequest | null {
  const { id: orderId, locationId, scheduledAt } = order;
  const recipient = {
    customerId: customer.id,
    customerName: customerLabel(customer, ''),
    customerPhone: recipientPhone(numbersOf(db, locationId, customer.id), order.customerPhone, givenPhoneOf(db, order)),
  };
  const isSame = Object.entries(recipient).every(([field, value]) => order[field as keyof typeof recipient] === value);
  return isSame ? null : { orderId, locationId, scheduledAt, ...recipient };
}
