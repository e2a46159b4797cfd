import type { CardChargeRequest } from '../../card/card-payment-outcome';
import { payWithCloudCard } from '../../card/cloud/pay-with-cloud-card';
import { lastChargeOf } from '../../card/ledger/card-tx';
import { payWithCard } from '../../card/terminal/pay-with-card';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { resolveOrderId } from '../../store/orders/work-order';
import { houseInstant } from '../../store/server-clock';
import { chargeInDoubt, chargeOf, nothingCharged, type CardCharge } from './card-charge';
import type { CardPort } from './card-road';

export interface CardRequest extends Pick<CardChargeRequest, 'amountCents' | 'onState' | 'paymentId' | 'signal'> {
  orderId: string;
  /** Names the order on the terminal's own receipt. */
  orderRef: string;
  port: CardPort;
}

/** Charges a card. Whatever breaks, the answer says whether the guest may have paid. */
export async function chargeCard(db: LocalDb, request: CardRequest): Promise<CardCharge> {
  const { amountCents } = request;
  const startedAt = houseInstant();
  // The cloud may have renamed the order since somebody confirmed the payment, and may again while the guest pays.
  const currentId = () => resolveOrderId(db, request.orderId) ?? request.orderId;
  const last = () => lastChargeOf(db, currentId());
  const before = await attempt(last);
  if (before === undefined) return nothingCharged('not_sent');
  try {
    return await charge(db, { ...request, orderId: currentId() });
  } catch (error) {
    log.error('cassa: la richiesta al terminale non è partita', error);
    const begun = await attempt(last);
    const neverBegan = begun !== undefined && begun?.id === before?.id;
    if (neverBegan || begun?.state === 'aborted') return nothingCharged('not_sent');
    return chargeInDoubt({ id: begun?.id ?? '', amountCents, startedAt });
  }
}

/** Undefined when it can't be read. */
const attempt = <Value>(read: () => Value): Promise<Value | undefined> =>
  onceDiskIsWell(read).catch((error: unknown) => {
    log.error('cassa: transazione con carta non leggibile', error);
    return undefined;
  });

async function charge(db: LocalDb, { orderRef, port, ...request }: CardRequest): Promise<CardCharge> {
  const charging = { ...request, printText: `Ordine ${orderRef.trim()}`.trim() };
  if (port.kind === 'ecr17') return chargeOf(await payWithCard(db, charging));
  const { locationId, terminalId, cloudDeviceId } = port;
  const outcome = await payWithCloudCard(db, { ...charging, locationId, terminalId, cloudDeviceId });
  // Nobody can key an amount on a terminal that takes it from the cloud.
  return outcome.kind === 'unreachable' ? nothingCharged('not_reached', outcome.tx.id) : chargeOf(outcome);
}
