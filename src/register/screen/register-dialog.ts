import type { FulfillmentOpened } from '../../checkout/fulfilment/fulfillment-form';
import type { UserId } from '../../store/permissions/ids';
import type { TillItemTarget } from '../free-line/till-item';
import type { ModifierTarget } from '../modifiers/modifier-target';

/** What the operator is being asked about the order in front. One question at a time, and none outlives its order. */
export type RegisterDialog =
  | { kind: 'info' | 'course' | 'orderNote' | 'search' | 'subtotal' }
  | { kind: 'payments' | 'coupon' | 'scan' | 'submit' }
  /** How many guests are there, in place of so many? */
  | { kind: 'covers'; people: number }
  /** May this order be given up, with these lines and this total? */
  | { kind: 'prebillDiscard'; lines: string; totalCents: number }
  /** Who gets an order that leaves the house, how and when? */
  | ({ kind: 'fulfillment' } & FulfillmentOpened)
  | { kind: 'table'; move: TableMove }
  /** The guests of the counter are about to sit down: how many? */
  | { kind: 'seat'; table: { id: string; name: string }; move: TableMove }
  | { kind: 'modifiers'; target: ModifierTarget }
  | { kind: 'tillItem'; target: TillItemTarget }
  /** About one kind of course, by the key of its entry, for as long as the order has one of these markers. */
  | { kind: 'courseActions'; entryKey: string; markers: readonly string[] };

/** The order in front goes to the chosen table. */
export interface TableMove {
  /** Who answers for it. */
  signer: UserId | null;
}

/** A sentence that the operator asked for, or has to know. */
export interface Explanation {
  title: string;
  body: string;
  isFailure?: boolean;
}
