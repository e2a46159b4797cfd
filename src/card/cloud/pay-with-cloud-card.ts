/*
 * Charges a card through the cloud and answers with what the ledger row says in the end. The row
 * is begun first, which claims the terminal; then earlier charges of the same order are checked,
 * the request goes out once, and its status is asked for until the row settles, the deadline
 * passes or the caller aborts. Replies are never turned into an outcome directly: each step writes
 * to the row, and the outcome is read back from it. The row's id doubles as the cloud's client
 * request id, so a later status question finds the same charge.
 */
import { serverAnswered } from '../../api/graphql-executor';
import type { CloudCardView } from '../../api/operations/payments/cards';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { runningClock } from '../../platform/running-clock/index';
import {
  cardTxRef,
  noteCharge,
  refusalOf,
  tellStage,
  type CardChargeRequest,
  type CardPaymentOutcome,
} from '../card-payment-outcome';
import { cardTxById, isInFlight, type CardTx } from '../ledger/card-tx';
import { abort, beginCardTx, markSent, markUnknown } from '../ledger/card-tx-moves';
import { CardProtocolError } from '../terminal/protocol/card-protocol-error';
import {
  CLOUD_CARD_DEADLINE_MS,
  CLOUD_CARD_POLL_MS,
  defaultCardCloudDeps,
  NOT_REACHED,
  settleFromServer,
  waitForNews,
  type CardCloudDeps,
} from './card-cloud-service';
import { earlierCharge } from './earlier-charge';
import { followCloudCardTx } from './recovery';

export interface CloudCardPayRequest extends CardChargeRequest {
  locationId: string;
  /** This till, from which the cloud finds the terminal. */
  terminalId: string;
  cloudDeviceId: string;
}

/** Charges a card on the terminal that the cloud drives for this till. */
export async function payWithCloudCard(
  db: LocalDb,
  request: CloudCardPayRequest,
  service: CardCloudDeps = defaultCardCloudDeps,
): Promise<CardPaymentOutcome> {
  const { cloudDeviceId: posId, orderId, amountCents, printText, paymentId } = request;
  // Both checks come before a row exists, so nothing has to be released. A fraction such as 12.5
  // or a NaN is a caller's mistake and throws, while 0 or a negative whole number is an ordinary
  // refusal.
  if (!Number.isSafeInteger(amountCents)) throw new CardProtocolError('amount_out_of_range');
  if (amountCents <= 0) return { kind: 'refused', reason: 'amount_out_of_range' };
  const begun = beginCardTx(db, { posId, orderId, amountCents, printText, paymentId });
  if (!begun.ok) {
    log.warn('carta cloud: terminale occupato', { posId, blockedBy: begun.blockedBy.id });
    return { kind: 'refused', reason: 'terminal_busy' };
  }

  const { tx } = begun;
  // From here the row claims the terminal, so every way out passes through the release in the
  // finally block. An error thrown on the way still reaches the caller afterwards.
  try {
    tellStage(request, 'preparing');
    const refusal = await earlierCharge(db, tx, request, service);
    // The refusal is written as the reason of the abort, from which outcomeOf reads it back. No
    // request has gone out at this point.
    if (refusal) await noteCharge(request, () => abort(db, tx.id, refusal));
    else await charge(db, tx.id, request, service);
  } finally {
    await noteCharge(request, () => releaseTerminal(db, tx.id));
  }
  const outcome = await noteCharge(request, () => outcomeOf(db, tx));
  // Whoever stopped waiting asks by themselves.
  if (outcome.kind === 'unknown' && !request.signal?.aborted) followCloudCardTx(tx.id);
  return outcome;
}

async function charge(db: LocalDb, txId: string, request: CloudCardPayRequest, service: CardCloudDeps): Promise<void> {
  const { locationId, signal } = request;
  // Somebody may set the device's clock while the guest looks for the card.
  const start = runningClock.now();
  // The clock was started before this call, so a slow request uses up part of the deadline.
  let view = await sendRequest(db, txId, request, service);
  if (!view) return;
  await noteCharge(request, () => markSent(db, txId));
  tellStage(request, 'sent');
  // The first round works on the reply to the request itself, without a pause. A null view, from a
  // failed or empty status answer, settles nothing and leads to another question.
  for (;;) {
    if (view?.status === 'unknown') break;
    // The constant keeps its narrowed type inside the callback, which `view` would lose because it
    // is assigned again below.
    const told = view;
    if (told && (await noteCharge(request, () => settleFromServer(db, txId, told)))) return;
    // Checked only after the latest answer has been applied, so an answer that arrives late can
    // still settle the charge.
    if (runningClock.now() - start > CLOUD_CARD_DEADLINE_MS) break;
    await waitForNews(service, txId, CLOUD_CARD_POLL_MS, signal);
    // An abort ends only the waiting: the row becomes unknown below, and nothing is sent from here
    // to take the charge back.
    if (signal?.aborted) break;
    view = await service.status(txId, locationId).catch((error: unknown) => {
      log.warn('carta cloud: stato non letto', { txId }, error);
      return null;
    });
  }
  await noteCharge(request, () => markUnknown(db, txId, 'cloud_no_outcome'));
}

/** Asks for the charge, once and never again. Null when it won't come to anything that could be waited for. */
async function sendRequest(
  db: LocalDb,
  txId: string,
  request: CloudCardPayRequest,
  service: CardCloudDeps,
): Promise<CloudCardView | null> {
  const { locationId, terminalId, orderId, paymentId = null, amountCents } = request;
  try {
    return await service.request({ locationId, terminalId, orderId, paymentId, clientRequestId: txId, amountCents });
  } catch (error) {
    // A failed request may still have reached the cloud, so its status is asked for instead of
    // sending it again.
    const refused = serverAnswered(error);
    log.warn('carta cloud: richiesta non riuscita, chiedo lo stato', { txId, refused }, error);
    // Undefined means that the question itself failed, null that the cloud has no such charge.
    // Only null together with a request that the server answered proves a refusal. After a dropped
    // connection, null still leaves the row unknown, as the request may be on its way.
    const view = await service.status(txId, locationId).catch(() => undefined);
    if (view) return view;
    const isRefused = view === null && refused;
    await noteCharge(request, () =>
      isRefused ? abort(db, txId, 'cloud_request_refused') : markUnknown(db, txId, 'cloud_no_outcome'),
    );
    return null;
  }
}

/** Whatever happened, the next guest can pay. */
function releaseTerminal(db: LocalDb, txId: string): void {
  const tx = cardTxById(db, txId);
  // A row that has already ended keeps its state; only one still in flight is made unknown.
  if (!tx || !isInFlight(tx)) return;
  log.error('carta cloud: la riga è rimasta in volo, la corsia si rilascia qui', { txId, state: tx.state });
  markUnknown(db, txId, 'cloud_no_outcome');
}

function outcomeOf(db: LocalDb, begun: CardTx): CardPaymentOutcome {
  // Made from the row as it was begun, so the outcome has its reference even if the row can't be
  // found now, which ends in the default case as unknown.
  const tx = cardTxRef(begun);
  const row = cardTxById(db, begun.id);
  const resultCode = row?.resultCode ?? '';
  switch (row?.state) {
    case 'approved': {
      const { authCode, maskedPan, terminalId, processorTxId } = row;
      return { kind: 'approved', tx, resultCode, authCode, maskedPan, terminalId, stan: null, processorTxId };
    }
    case 'declined':
      // The ledger keeps this as a decline, but no card was turned down, so it is told apart by
      // its code.
      return resultCode === NOT_REACHED
        ? { kind: 'unreachable', tx, cause: 'cloud_not_reached' }
        : { kind: 'declined', tx, resultCode, declineReason: row.declineReason };
    case 'aborted':
      return refusalOf(row) ?? { kind: 'unreachable', tx };
    default:
      return { kind: 'unknown', tx, reason: 'cloud_no_outcome' };
  }
}
