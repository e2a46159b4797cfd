import { graphql } from '../graphql-executor';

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

const VIEW = 'clientRequestId status authCode maskedPan terminalTid processorTxId statusMessage';

export const PosRequestCardCloudPaymentDocument = graphql<
  { requestCardCloudPayment: CloudCardView },
  { input: RequestCardCloudPaymentInput }
>(`
  mutation PosRequestCardCloudPayment($input: RequestCardCloudPaymentInput!) {
    requestCardCloudPayment(input: $input) { ${VIEW} }
  }`);

/** Null for a request that never reached the cloud. */
export const PosCardCloudRequestDocument = graphql<
  { cardCloudRequest: CloudCardView | null },
  { clientRequestId: string; locationId: string }
>(`
  query PosCardCloudRequest($clientRequestId: ID!, $locationId: ID!) {
    cardCloudRequest(clientRequestId: $clientRequestId, locationId: $locationId) { ${VIEW} }
  }`);
