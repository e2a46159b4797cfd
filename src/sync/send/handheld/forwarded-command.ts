import type { ModifierChoice } from '../../gestures/lines/line-gesture';
import type { OrderSnapshot } from '../../snapshots/order-snapshot';

/** A gesture of a handheld on its way to the mother till. */
export interface ForwardedCommand {
  /** By it the mother, and the cloud after her, know a command that comes twice. */
  id: string;
  kind: string;
  orderId: string | null;
  variables: Record<string, unknown>;
  occurredAt: string;
  actorUserId: string;
  line?: ForwardedLine;
  /** Of the account that approved the gesture. The link seals it. */
  signerToken?: string;
}

/** The product as the handheld sold it: the mother's catalogue may be older. */
export interface ForwardedLine {
  name: string;
  unitPriceCents: number;
  vatRateBasisPoints: number;
  parentHasOwnPrice: boolean;
  modifiers: ModifierChoice[];
}

export type ForwardRefusal = 'not_forwardable' | 'unknown_order' | 'order_not_open' | 'invalid';

/** What the mother till made of a command. */
export type ForwardOutcome =
  | { result: 'accepted' }
  /** She had it already, on this order. */
  | { result: 'duplicate'; orderId: string | null }
  /** It is on another order of hers now. */
  | { result: 'merged'; orderId: string }
  | { result: 'refused'; reason: ForwardRefusal };

/** The notice is for the person at the handheld: the gesture stands, but its sheet did not come out. */
export type MotherAnswer = (ForwardOutcome & { notice?: string; printed?: boolean }) | 'unreachable';

/** The way to the mother till. */
export interface HandheldLink {
  /** She is there and takes orders. */
  isUp(): boolean;
  /** `adopt` is an order that she may not have yet and that the command is about. */
  send(command: ForwardedCommand, adopt: OrderSnapshot | null): Promise<MotherAnswer>;
  knowsOrder(orderId: string): boolean;
}
