import { type AnswerOf, orNull, text, textOrNull } from '../../fields-of';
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
const VIEW = {
  clientRequestId: text,
  /** "approved", "declined", "canceled", "not_reached" and "unknown" are final; every other word means that the guest is at it. */
  status: text,
  authCode: textOrNull,
  maskedPan: textOrNull,
  terminalTid: textOrNull,
  processorTxId: textOrNull,
  statusMessage: textOrNull,
};
export interface CloudCardView extends AnswerOf<typeof VIEW> {}

export const PosRequestCardCloudPaymentDocument = operation<{ input: RequestCardCloudPaymentInput }>(
  'mutation PosRequestCardCloudPayment($input: RequestCardCloudPaymentInput!)',
)({ requestCardCloudPayment: { $: 'input: $input', ...VIEW } });

/** Null for a request that never reached the cloud. */
export const PosCardCloudRequestDocument = operation<{ clientRequestId: string; locationId: string }>(
  'query PosCardCloudRequest($clientRequestId: ID!, $locationId: ID!)',
)({ cardCloudRequest: orNull({ $: 'clientRequestId: $clientRequestId, locationId: $locationId', ...VIEW }) });
