import type { Selection } from '../../fields-of';
import { operation } from '../../operation';

export interface RequestCardCloudPaymentInput {
  locationId: string;
  /** The till, from which the cloud finds its card terminal. */
  terminalId: string;
  orderId: string | null;
  paymentId: string | null;
  /** The cloud charges once for each, however often it is asked. */
  clientRequestId: string;
  amountCents: number;
}

/** How a charge through the cloud stands. */
export interface CloudCardView {
  clientRequestId: string;
  /** "approved", "declined", "canceled", "not_reached" and "unknown" are final; every other word means that the guest is at it. */
  status: string;
  authCode: string | null;
  maskedPan: string | null;
  terminalTid: string | null;
  processorTxId: string | null;
  statusMessage: string | null;
}

const VIEW: Selection<CloudCardView> = {
  clientRequestId: true,
  status: true,
  authCode: true,
  maskedPan: true,
  terminalTid: true,
  processorTxId: true,
  statusMessage: true,
};

export const PosRequestCardCloudPaymentDocument = operation<
  { requestCardCloudPayment: CloudCardView },
  { input: RequestCardCloudPaymentInput }
>('mutation PosRequestCardCloudPayment($input: RequestCardCloudPaymentInput!)', {
  requestCardCloudPayment: { $: 'input: $input', ...VIEW },
});

/** Null for a request that never reached the cloud. */
export const PosCardCloudRequestDocument = operation<
  { cardCloudRequest: CloudCardView | null },
  { clientRequestId: string; locationId: string }
>('query PosCardCloudRequest($clientRequestId: ID!, $locationId: ID!)', {
  cardCloudRequest: { $: 'clientRequestId: $clientRequestId, locationId: $locationId', ...VIEW },
});
