import type { CardPlan, GuestAct } from '../../devices/card-terminal/plan';
import { Records } from '../records';

/** What becomes of a charge through the cloud; "unknown" is what the cloud says, not what became of the money. */
export interface CloudCardPlan extends Pick<CardPlan, 'afterMs'> {
  ends: GuestAct | 'not_reached';
  says?: 'unknown';
}

/** The id is the till's `clientRequestId`. */
export interface CardCloudRequestRecord {
  readonly id: string;
  readonly locationId: string;
  readonly terminalId: string;
  readonly deviceId: string;
  readonly orderId: string | null;
  readonly paymentId: string | null;
  readonly amountCents: number;
  /** Null while whoever plays the guest has done nothing. */
  readonly end: (CloudCardPlan & { readonly at: number }) | null;
}

/** What the next guests do at a cloud terminal; the id is the device's. */
export interface CardCloudPlansRecord {
  readonly id: string;
  readonly next: readonly CloudCardPlan[];
}

export const cardRecords = () => ({
  cardCloudRequests: new Records<CardCloudRequestRecord>(),
  cardCloudPlans: new Records<CardCloudPlansRecord>(),
});
