/*
 * Takes card payment requests for cloud terminals and answers how each one stands. The outcome is
 * fixed when the request is made: the next plan queued for the device is taken off its queue and
 * stored with the instant at which it falls due. Later queries only compare that instant with the
 * clock, so no timer runs and nothing is written when a payment ends.
 */
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { terminalAt } from '../devices/claims';
import { refusal } from '../refusal';
import type { CardCloudRequestRecord } from './records';

interface CardCloudPayment {
  locationId: string;
  terminalId: string;
  orderId?: string | null;
  paymentId?: string | null;
  clientRequestId: string;
  amountCents: number;
}

/** How the request stands at an instant. */
export const statusOf = ({ end }: CardCloudRequestRecord, now: number): string =>
  end && now >= end.at ? (end.says ?? end.ends) : 'pending';

/**
 * Approval details appear only once the end is due and reads as approved. With a plan of 3000 ms
 * taken at clock 10000, a query at 12999 still gets pending and nulls, one at 13000 the outcome.
 * `says` hides `ends`, so an approved charge that says unknown shows no auth code.
 */
function viewOf(request: CardCloudRequestRecord, now: number) {
  const status = statusOf(request, now);
  const approved = status === 'approved';
  return {
    clientRequestId: request.id,
    status,
    authCode: approved ? 'C00001' : null,
    maskedPan: approved ? '****4321' : null,
    terminalTid: approved ? '87654321' : null,
    processorTxId: approved ? `tx-${request.id}` : null,
    statusMessage: status === 'declined' ? 'Carta rifiutata' : null,
  };
}

function requestPayment(input: CardCloudPayment, context: CloudContext): CardCloudRequestRecord {
  const { state, clock } = context;
  // A repeated clientRequestId gets the first request back before any check is made, so a retry
  // neither uses up another plan nor changes the amount.
  const known = state.cardCloudRequests.get(input.clientRequestId);
  if (known) return known;
  const { cardCloudDevice: device } = terminalAt(context, input.locationId, input.terminalId);
  if (!device?.enabled) throw refusal('BAD_REQUEST', 'card_cloud_device_missing');
  if (input.amountCents <= 0) throw refusal('BAD_REQUEST', 'invalid_amount');
  // With no plan queued, `plan` is undefined and `end` becomes null: such a request stays pending.
  const [plan, ...next] = state.cardCloudPlans.get(device.id)?.next ?? [];
  state.cardCloudPlans.put({ id: device.id, next });
  const { clientRequestId: id, locationId, terminalId, orderId = null, paymentId = null, amountCents } = input;
  const end = plan ? { ...plan, at: clock.now() + (plan.afterMs ?? 0) } : null;
  return state.cardCloudRequests.put({
    id,
    locationId,
    terminalId,
    deviceId: device.id,
    orderId,
    paymentId,
    amountCents,
    end,
  });
}

export const cardsModule: CloudModule = {
  Query: {
    cardCloudRequest: {
      needs: 'payment.write',
      resolve: (of: { clientRequestId: string; locationId: string }, { state, clock }) => {
        const request = state.cardCloudRequests.get(of.clientRequestId);
        // A request of another location reads just like one that does not exist.
        return request?.locationId === of.locationId ? viewOf(request, clock.now()) : null;
      },
    },
  },
  Mutation: {
    requestCardCloudPayment: {
      needs: 'payment.write',
      resolve: ({ input }: { input: CardCloudPayment }, context) =>
        viewOf(requestPayment(input, context), context.clock.now()),
    },
  },
};
